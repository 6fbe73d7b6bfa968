export {default} from '../(browse_channels)/create_or_edit_channel';
