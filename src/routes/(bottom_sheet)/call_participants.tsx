export {CallParticipants as default} from '@/plugins/calls/screens/participants';
