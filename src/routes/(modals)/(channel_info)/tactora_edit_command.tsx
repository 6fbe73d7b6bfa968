export {default} from '@/routes/(authenticated)/tactora_edit_command';
