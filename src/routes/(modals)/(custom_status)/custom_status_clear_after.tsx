export {default} from '@/routes/(authenticated)/custom_status_clear_after';
