export {default} from '@/routes/(unauthenticated)/login';
