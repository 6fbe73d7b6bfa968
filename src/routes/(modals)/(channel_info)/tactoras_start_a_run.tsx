export {default} from '@/routes/(authenticated)/tactoras_start_a_run';
