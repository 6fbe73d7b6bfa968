export {default} from '@/routes/(authenticated)/tactora_runs';
