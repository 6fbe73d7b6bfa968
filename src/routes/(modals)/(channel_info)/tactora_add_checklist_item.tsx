export {default} from '@/routes/(authenticated)/tactora_add_checklist_item';
