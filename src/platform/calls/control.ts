import type {AudioDevice, AudioRoute, CallNotice, CallStream} from '.';
import {createSignal} from '../signal';

export const routeChanged = createSignal<[AudioRoute]>('the audio route');

const initial = () => ({
  /** The next attempt to open the microphone fails with this error. */
  microphoneError: undefined as Error | undefined,
  /** Until it resolves, no microphone opens. */
  microphoneReady: undefined as Promise<void> | undefined,
  isAudioStarted: false,
  route: {selectedAudioDevice: 'Earpiece', availableAudioDeviceList: ['Earpiece', 'Speakerphone']} as AudioRoute,
  /** The notice of the running foreground service. */
  notice: undefined as CallNotice | undefined,
  /** Behind other apps the microphone is heard only if it was permitted when the service was last started. */
  keepsMicrophone: false,
  /** Every microphone that was opened. */
  microphones: [] as CallStream[],
  /** The voices of others that can be heard. */
  played: [] as CallStream[],
});

export const state = initial();

/** A phone in a call, as a test plays it. */
export const control = {
  state,
  refuseMicrophone(error: Error) {
    state.microphoneError = error;
  },
  /** Keeps microphones from opening until the returned function is called. */
  holdMicrophone(): () => void {
    let release = () => {};
    state.microphoneReady = new Promise((resolve) => {
      release = resolve;
    });
    return release;
  },
  /** Plugs devices in or out. If the selected one is gone, the phone switches to the earpiece. */
  setDevices(...availableAudioDeviceList: AudioDevice[]) {
    const {selectedAudioDevice} = state.route;
    const stays = selectedAudioDevice && availableAudioDeviceList.includes(selectedAudioDevice);
    state.route = {selectedAudioDevice: stays ? selectedAudioDevice : 'Earpiece', availableAudioDeviceList};
    routeChanged.emit(state.route);
  },
  reset: () => void Object.assign(state, initial()),
};
