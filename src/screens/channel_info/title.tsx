import {defineMessage} from 'react-intl';
import {Text, View} from 'react-native';

import {PageTitle} from '@/components/header/page_title';
import {BotTag, GuestTag} from '@/components/labels/tag';
import {ProfilePicture} from '@/components/user/profile_picture';
import {useOtherMembers} from '@/components/user/use_other_members';
import {General} from '@/constants/general';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannelInfo} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeDmUser} from '@/database/queries/direct_partner';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {ensureString} from '@/utils/type_tests';

import {Copyable} from './copyable';

type Props = {channel: ChannelModel};

const OVERLAP = 12;

const copyPurpose = defineMessage({id: 'channel_info.copy_purpose_text', defaultMessage: 'Copy Purpose Text'});

export function Title({channel}: Props) {
  switch (channel.type) {
    case General.DM_CHANNEL:
      return <DirectMessage channel={channel} />;
    case General.GM_CHANNEL:
      return <GroupMessage channel={channel} />;
    default:
      return <PublicPrivate channel={channel} />;
  }
}

function DirectMessage({channel: {id, displayName}}: Props) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const user = useObserved(() => observeDmUser(database, id), [database, id]);
  const hideGuestTags = useObserved(() => observeConfigBooleanValue(database, 'HideGuestTags'), [database]) ?? true;
  const botDescription = user?.isBot && ensureString(user.props?.bot_description);
  const testID = `channel_info.title.direct_message.${user?.id}`;
  return (
    <View style={styles.person} testID={testID}>
      <ProfilePicture author={user} size={64} statusSize={24} testID={`${testID}.profile_picture`} />
      <View style={styles.about}>
        <View style={styles.nameLine}>
          <PageTitle size={700} numberOfLines={2} style={styles.name} testID={`${testID}.display_name`}>
            {displayName}
          </PageTitle>
          {user?.isGuest && !hideGuestTags && <GuestTag size='m' testID={`${testID}.guest.tag`} />}
          {user?.isBot && <BotTag size='m' testID={`${testID}.bot.tag`} />}
        </View>
        {Boolean(user?.position) && (
          <Text style={styles.description} testID={`${testID}.position`}>
            {user?.position}
          </Text>
        )}
        {Boolean(botDescription) && (
          <Text style={styles.description} testID={`${testID}.bot_description`}>
            {botDescription}
          </Text>
        )}
      </View>
    </View>
  );
}

function GroupMessage({channel}: Props) {
  const styles = getStyles(useTheme());
  const users = useOtherMembers(channel.id);
  return (
    <View style={styles.block}>
      <View style={styles.avatars} testID='channel_info.title.group_message.group_avatars'>
        {users.map((user) => (
          <View key={user.id} style={styles.avatar}>
            <ProfilePicture author={user} size={44} showStatus={false} />
          </View>
        ))}
      </View>
      <PageTitle size={700} style={styles.name} testID='channel_info.title.group_message.display_name'>
        {channel.displayName}
      </PageTitle>
    </View>
  );
}

function PublicPrivate({channel: {id, displayName}}: Props) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const purpose = useObserved(() => observeChannelInfo(database, id), [database, id])?.purpose;
  return (
    <View style={styles.block}>
      <PageTitle size={700} style={styles.name} testID='channel_info.title.public_private.display_name'>
        {displayName}
      </PageTitle>
      {purpose ? (
        <Copyable
          offer={{label: copyPurpose, text: purpose, barType: SNACK_BAR_TYPE.TEXT_COPIED}}
          testID='channel_info.title.public_private.purpose'
        >
          <Text style={styles.description}>{purpose}</Text>
        </Copyable>
      ) : null}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  block: {gap: 8},
  person: {flexDirection: 'row', alignItems: 'center', gap: 16},
  about: {flex: 1},
  nameLine: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8},
  name: {flexShrink: 1, color: theme.centerChannelColor},
  description: {...typography('Body', 200), color: dimmedColor(theme)},
  avatars: {flexDirection: 'row', flexWrap: 'wrap', paddingLeft: OVERLAP},
  avatar: {marginLeft: -OVERLAP, padding: 2, borderRadius: 24, backgroundColor: theme.centerChannelBg},
}));
