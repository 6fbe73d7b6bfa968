export {default} from '@/routes/(unauthenticated)/forgot_password';
