export {ParticipantTactoras as default} from '@/plugins/tactoras/screens/participant_tactoras';
