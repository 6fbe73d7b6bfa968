export {ScheduledPostOptions as default} from '@/screens/scheduling/options';
