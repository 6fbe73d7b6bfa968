import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {BotTag} from '@/components/labels/tag';
import {PressableOpacity} from '@/components/press/pressable_opacity';
import {ProfilePicture} from '@/components/user/profile_picture';
import {useOtherMembers} from '@/components/user/use_other_members';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeCurrentUserId} from '@/database/queries/system';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {chunk} from '@/utils/lists';
import {displayUsername, getUserIdFromChannelName} from '@/utils/user';

import {GroupSentence} from './group_sentence';
import {IntroOptions, IntroText, IntroTitle} from './parts';

type Props = {channel: ChannelModel};

const PICTURES_PER_ROW = 5;
const OVERLAP = 24;

/** The intro of a direct or group message. */
export function DirectChannel({channel}: Props) {
  const {database} = useServer();
  const channelId = channel.id;
  const myId = useObserved(() => observeCurrentUserId(database), [database]);
  return (
    <>
      {channel.type === General.DM_CHANNEL ? (
        <Partner channel={channel} userId={myId ? getUserIdFromChannelName(myId, channel.name) : ''} />
      ) : (
        <Group channel={channel} />
      )}
      <IntroOptions channelId={channelId} header favorite />
    </>
  );
}

function Partner({channel, userId}: Props & {userId: string}) {
  const {locale} = useIntl();
  const {database} = useServer();
  const user = useObserved(() => observeUser(database, userId), [database, userId]);
  return (
    <>
      {user && (
        <PressableOpacity
          onPress={() => openUserProfile({userId, channelId: channel.id, location: Screens.CHANNEL})}
          accessibilityLabel={displayUsername(user, locale)}
        >
          <ProfilePicture
            author={user}
            size={96}
            iconSize={48}
            statusSize={24}
            testID={`channel_intro.${userId}.profile_picture`}
          />
        </PressableOpacity>
      )}
      <IntroTitle text={channel.displayName}>{user?.isBot && <BotTag size='m' />}</IntroTitle>
      <IntroText>
        <FormattedText
          id='intro.direct_message'
          defaultMessage='This is the start of your conversation with {teammate}. Messages and files shared here are not shown to anyone else.'
          values={{teammate: channel.displayName}}
        />
      </IntroText>
    </>
  );
}

function Group({channel}: Props) {
  const styles = getStyles(useTheme());
  const users = useOtherMembers(channel.id);
  return (
    <>
      {chunk(users, PICTURES_PER_ROW).map((row) => (
        <View key={row[0].id} style={styles.pictures}>
          {row.map((user) => (
            <View key={user.id} style={styles.picture}>
              <ProfilePicture author={user} size={68} showStatus={false} />
            </View>
          ))}
        </View>
      ))}
      <IntroTitle text={channel.displayName} isSmall />
      <IntroText>
        <GroupSentence channelId={channel.id} />
      </IntroText>
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  pictures: {flexDirection: 'row', paddingLeft: OVERLAP, marginBottom: 12},
  picture: {marginLeft: -OVERLAP, padding: 2, borderRadius: 36, backgroundColor: theme.centerChannelBg},
}));
