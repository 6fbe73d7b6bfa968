export {default} from '@/routes/(authenticated)/tactora_select_user';
