import {defineMessages, type IntlShape} from 'react-intl';

import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import type {IconName} from '@/components/vimbra_icon';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import type {AudioDevice, AudioRoute} from '@/platform/calls';
import {device} from '@/platform/device';
import {startDetached} from '@/utils/detached';

import {setPreferredAudioRoute} from '../../in_call';

const messages = defineMessages({
  phone: {id: 'mobile.calls_phone', defaultMessage: 'Phone'},
  tablet: {id: 'mobile.calls_tablet', defaultMessage: 'Tablet'},
  Speakerphone: {id: 'mobile.calls_speaker', defaultMessage: 'Speaker'},
  Bluetooth: {id: 'mobile.calls_bluetooth', defaultMessage: 'Bluetooth'},
  WiredHeadset: {id: 'mobile.calls_headset', defaultMessage: 'Headset'},
});

const ICONS = {Speakerphone: 'volume-high', Bluetooth: 'bluetooth', WiredHeadset: 'headphones'} as const;
const IN_ORDER: AudioDevice[] = ['Earpiece', 'Speakerphone', 'Bluetooth', 'WiredHeadset'];

/** The earpiece is named after the phone or tablet that it is built into. */
export function describeAudioDevice(audioDevice: AudioDevice, {formatMessage}: IntlShape) {
  if (audioDevice === 'Earpiece') {
    const isTablet = device.isTablet();
    const icon: IconName = isTablet ? 'tablet' : 'cellphone';
    return {icon, text: formatMessage(isTablet ? messages.tablet : messages.phone)};
  }
  return {icon: ICONS[audioDevice], text: formatMessage(messages[audioDevice])};
}

/** Asks where to play the sound. Automatic routing then leaves it there. */
export function openAudioDevices(
  {selectedAudioDevice, availableAudioDeviceList: available}: AudioRoute,
  intl: IntlShape,
  checkColor: string,
): void {
  // While a headset is plugged in, the earpiece cannot be used.
  const choices = IN_ORDER.filter(
    (choice) => available.includes(choice) && !(choice === 'Earpiece' && available.includes('WiredHeadset')),
  );
  openMenuSheet({
    testID: 'call.audio_devices',
    rows: choices.map((choice) => {
      const {icon, text} = describeAudioDevice(choice, intl);
      return {
        text,
        leftIcon: icon,
        rightIcon: choice === selectedAudioDevice ? ('check' as const) : undefined,
        rightIconStyles: {color: checkColor},
        onPress() {
          startDetached(setPreferredAudioRoute(choice, {isChosenByUser: true}), 'Moving the sound of a call');
          return dismissBottomSheet();
        },
        testID: `call.audio_devices.${choice}`,
      };
    }),
  });
}
