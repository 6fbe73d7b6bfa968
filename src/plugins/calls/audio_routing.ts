import {type AudioDevice, type AudioRoute, callAudio} from '@/platform/calls';
import {startDetached} from '@/utils/detached';

const BY_PREFERENCE: AudioDevice[] = ['Bluetooth', 'WiredHeadset', 'Earpiece'];

/** Moves a call's sound to a headset as it is plugged in, unless the user chose a device that is still there. */
export class AudioRouting {
  private devices: AudioDevice[] = [];
  private chosen?: AudioDevice;
  private isStopped = false;
  private readonly subscription = callAudio.onRouteChange((route) => this.changed(route));

  constructor(private readonly onRoute: (route: AudioRoute) => void) {
    startDetached(
      callAudio.current().then((route) => this.changed(route)),
      'Reading the audio route',
    );
  }

  /** The user has chosen this device, so automatic routing leaves the sound there. */
  choose(device: AudioDevice): void {
    this.chosen = device;
  }

  stop(): void {
    this.isStopped = true;
    this.subscription.remove();
  }

  private changed(route: AudioRoute) {
    if (this.isStopped) {
      return;
    }
    this.onRoute(route);
    const devices = route.availableAudioDeviceList;
    const isLost = this.chosen !== undefined && !devices.includes(this.chosen);
    const isNew = devices.some((device) => !this.devices.includes(device));
    this.devices = devices;
    if (isLost) {
      this.chosen = undefined;
    }
    const best = BY_PREFERENCE.find((device) => devices.includes(device));
    if (!this.chosen && best && (isLost || isNew)) {
      startDetached(callAudio.setRoute(best), 'Routing the sound of a call');
    }
  }
}
