export {default} from '@/routes/(modals)/(browse_channels)/create_or_edit_channel';
