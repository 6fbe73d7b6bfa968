export {GlobalThreads as default} from '@/screens/global_threads';
