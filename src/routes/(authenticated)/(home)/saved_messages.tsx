export {SavedMessagesTab as default} from '@/screens/home/message_tabs/saved_messages';
