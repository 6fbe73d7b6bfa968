import {defineMessage} from 'react-intl';
import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {UserAvatarsStack} from '@/components/user/user_avatars_stack';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {ThreadModel} from '@/database/models/thread';
import type {UserModel} from '@/database/models/user';
import {queryThreadParticipants} from '@/database/queries/thread';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

const PARTICIPANTS = defineMessage({id: 'mobile.participants.header', defaultMessage: 'Thread Participants'});

type Props = {thread: ThreadModel; author?: UserModel; channelId: string};

export function ThreadFooter({thread, author, channelId}: Props) {
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const participants = useObserved(() => queryThreadParticipants(database, thread.id).observe(), [database, thread.id]);
  return (
    <View style={styles.line}>
      {author && participants && participants.length > 0 && (
        <UserAvatarsStack
          users={[author, ...participants.filter(({id}) => id !== author.id).reverse()]}
          bottomSheetTitle={PARTICIPANTS}
          channelId={channelId}
          location={Screens.GLOBAL_THREADS}
        />
      )}
      {thread.unreadReplies > 0 ? (
        <FormattedText
          id='threads.newReplies'
          defaultMessage='{count} new {count, plural, one {reply} other {replies}}'
          values={{count: thread.unreadReplies}}
          style={[styles.replies, styles.unread]}
        />
      ) : (
        <FormattedText
          id='threads.replies'
          defaultMessage='{count} {count, plural, one {reply} other {replies}}'
          values={{count: thread.replyCount}}
          style={styles.replies}
        />
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  line: {minHeight: 40, flexDirection: 'row', alignItems: 'center', gap: 12},
  replies: {...typography('Body', 75, 'SemiBold'), color: dimmedColor(theme)},
  unread: {color: theme.buttonBg},
}));
