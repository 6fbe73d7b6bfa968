export {default} from '@/routes/(authenticated)/tactora_edit_checklist_item';
