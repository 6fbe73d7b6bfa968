export {default} from '@/routes/(modals)/integration_selector';
