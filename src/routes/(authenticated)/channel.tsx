export {Channel as default} from '@/screens/channel';
