export {default} from '@/routes/(unauthenticated)/server';
