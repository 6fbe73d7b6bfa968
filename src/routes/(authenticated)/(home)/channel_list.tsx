export {HomeTab as default} from '@/screens/home/home_tab';
