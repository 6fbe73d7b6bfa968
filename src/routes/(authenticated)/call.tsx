export {CallScreen as default} from '@/plugins/calls/screens/call';
