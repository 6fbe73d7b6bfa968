export {default} from '@/routes/(unauthenticated)/mfa';
