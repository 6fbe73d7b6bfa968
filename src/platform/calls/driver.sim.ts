import type {CallsDriver} from '.';

const refuse = () => Promise.reject(new Error('Calls are not available here.'));
const nothingToDo = () => undefined;

export const driver: CallsDriver = {
  callsStack: refuse,
  callMedia: {prepare: nothingToDo, captureMicrophone: refuse, playRemote: nothingToDo, VideoView: () => null},
  callAudio: {
    start: refuse,
    stop: nothingToDo,
    current: async () => ({availableAudioDeviceList: []}),
    setRoute: refuse,
    onRouteChange: () => ({remove: nothingToDo}),
  },
  callService: {start: refuse, stop: async () => undefined},
};
