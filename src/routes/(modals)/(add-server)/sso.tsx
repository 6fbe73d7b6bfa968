export {default} from '@/routes/(unauthenticated)/sso';
