export {MentionsTab as default} from '@/screens/home/message_tabs/mentions';
