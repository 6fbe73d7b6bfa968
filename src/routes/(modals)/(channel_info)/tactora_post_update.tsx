export {default} from '@/routes/(authenticated)/tactora_post_update';
