export {default} from '@/routes/(authenticated)/tactora_rename_run';
