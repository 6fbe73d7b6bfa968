import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import type {GuestOptions} from '@/actions/remote/invite';
import {FloatingTextInput} from '@/components/floating_text_input';
import {OptionItem} from '@/components/option_item';
import {Screens} from '@/constants/screens';
import {DATA_SOURCE_CHANNELS} from '@/constants/view';
import {SettingsStore} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';

type SendOptions = GuestOptions & {inviteAsGuest: boolean};

export const NO_OPTIONS: SendOptions = {
  inviteAsGuest: false,
  selectedChannels: [],
  includeCustomMessage: false,
  customMessage: '',
  guestMagicLink: false,
};

const messages = defineMessages({
  asGuest: {id: 'invite.invite_as_guest', defaultMessage: 'Invite as guest'},
  asGuestHelp: {id: 'invite.invite_as_guest_description', defaultMessage: 'Guests are limited to selected channels'},
  channels: {id: 'invite.selected_channels', defaultMessage: 'Selected channels'},
  noChannels: {id: 'invite.no_channels_selected', defaultMessage: 'Required for guests'},
  setMessage: {id: 'invite.set_custom_message', defaultMessage: 'Set a custom message'},
  message: {id: 'invite.custom_message', defaultMessage: 'Enter a custom message'},
  magicLink: {id: 'invite.guest_magic_link', defaultMessage: 'Use magic link'},
  magicLinkHelp: {
    id: 'invite.guest_magic_link_description',
    defaultMessage:
      'Newly created guests will join and log in without a password, using a magic link sent to their email address',
  },
});

type Props = {options: SendOptions; onChange: (changed: Partial<SendOptions>) => void; offersMagicLink: boolean};

export function GuestOptionRows({options, onChange, offersMagicLink}: Props) {
  const {formatMessage} = useIntl();
  return (
    <View style={styles.rows}>
      <OptionItem
        type='toggle'
        label={formatMessage(messages.asGuest)}
        description={formatMessage(messages.asGuestHelp)}
        selected={options.inviteAsGuest}
        action={(inviteAsGuest) => onChange({inviteAsGuest})}
        testID='invite.invite_as_guest'
      />
      {options.inviteAsGuest && (
        <>
          <Channels selected={options.selectedChannels} onChange={(selectedChannels) => onChange({selectedChannels})} />
          <OptionItem
            type='toggle'
            label={formatMessage(messages.setMessage)}
            selected={options.includeCustomMessage}
            action={(includeCustomMessage) => onChange({includeCustomMessage})}
            testID='invite.include_custom_message'
          />
          {options.includeCustomMessage && (
            <FloatingTextInput
              label={formatMessage(messages.message)}
              value={options.customMessage}
              onChangeText={(customMessage) => onChange({customMessage})}
              multiline
              testID='invite.custom_message'
            />
          )}
          {offersMagicLink && (
            <OptionItem
              type='toggle'
              label={formatMessage(messages.magicLink)}
              description={formatMessage(messages.magicLinkHelp)}
              selected={options.guestMagicLink}
              action={(guestMagicLink) => onChange({guestMagicLink})}
              testID='invite.guest_magic_link'
            />
          )}
        </>
      )}
    </View>
  );
}

function Channels({selected, onChange}: {selected: string[]; onChange: (channelIds: string[]) => void}) {
  const {formatMessage} = useIntl();
  const title = formatMessage(messages.channels);
  const choose = () => {
    SettingsStore.setIntegrationsSelectCallback((chosen = []) =>
      onChange([chosen].flat().map((item) => ('id' in item ? item.id : item.value))),
    );
    navigateToScreen(Screens.INTEGRATION_SELECTOR, {
      title,
      dataSource: DATA_SOURCE_CHANNELS,
      selected,
      isMultiselect: true,
    });
  };
  const count = selected.length;
  return (
    <OptionItem
      type='arrow'
      icon='globe'
      label={title}
      info={
        count > 0
          ? formatMessage(
              {
                id: 'invite.selected_channels_count',
                defaultMessage: '{count} {count, plural, one {channel} other {channels}}',
              },
              {count},
            )
          : formatMessage(messages.noChannels)
      }
      isInfoDestructive={count === 0}
      action={() => choose()}
      testID='invite.selected_channels'
    />
  );
}

const styles = StyleSheet.create({rows: {gap: 8}});
