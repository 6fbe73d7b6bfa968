export {TermsOfService as default} from '@/screens/terms_of_service';
