export {SearchTab as default} from '@/screens/search';
