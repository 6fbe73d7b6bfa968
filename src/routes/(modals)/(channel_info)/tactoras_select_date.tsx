export {default} from '@/routes/(authenticated)/tactoras_select_date';
