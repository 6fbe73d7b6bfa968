import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {makeDirectChannel} from '@/actions/remote/direct_channel';
import {Button} from '@/components/button';
import {OptionBox, OPTIONS_HEIGHT} from '@/components/menu/option_box';
import {Events} from '@/constants/events';
import type {ScreenName} from '@/constants/screens';
import type {UserModel} from '@/database/models/user';
import {useServerUrl} from '@/database/server_context';
import {afterSheet} from '@/managers/navigation/sheet';
import {openHomeOf} from '@/managers/session/switching';
import {tellingFailure} from '@/managers/snack_bar';
import {events} from '@/platform/events';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {mentionPickForUser} from '@/utils/mention_names';

/** Only a sheet that lies over a composer offers 'all', which includes the mention. */
export type OptionsType = 'all' | 'message';

type Props = {user: UserModel; location: ScreenName};

export function UserProfileOptions({type, user, location}: Props & {type: OptionsType}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [sendMessage] = useOneAtATime(() => openConversation(serverUrl, user.id));
  if (type === 'message') {
    return (
      <View style={styles.button}>
        <Button
          size='lg'
          emphasis='tertiary'
          iconName='send'
          text={intl.formatMessage({id: 'channel_info.send_mesasge', defaultMessage: 'Send message'})}
          onPress={sendMessage}
          testID='user_profile_options.send_message.option'
        />
      </View>
    );
  }
  return (
    <View style={styles.tiles}>
      <OptionBox
        iconName='send'
        text={intl.formatMessage({id: 'channel_info.send_a_mesasge', defaultMessage: 'Send a message'})}
        onPress={sendMessage}
        testID='user_profile_options.send_message.option'
      />
      <MentionTile user={user} location={location} />
    </View>
  );
}

async function openConversation(serverUrl: string, userId: string) {
  // The profile may be that of somebody in a call on another server.
  await openHomeOf(serverUrl);
  await tellingFailure(makeDirectChannel(serverUrl, userId));
}

function MentionTile({user, location}: Props) {
  const [mention] = useOneAtATime(() => {
    const mentionPick = mentionPickForUser(user);
    const text = `@${mentionPick.name}`;
    return afterSheet(() => events.emit(Events.SEND_TO_POST_DRAFT, {location, text, mentionPick}));
  });
  return (
    <OptionBox
      iconName='at'
      text={useIntl().formatMessage({id: 'channel_info.mention', defaultMessage: 'Mention'})}
      onPress={mention}
      testID='user_profile_options.mention.option'
    />
  );
}

const styles = StyleSheet.create({
  button: {marginBottom: 20},
  tiles: {height: OPTIONS_HEIGHT, flexDirection: 'row', gap: 8, marginBottom: 20},
});
