import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {acknowledgePost, ownAcknowledgements, unacknowledgePost} from '@/actions/remote/acknowledgement';
import {fetchMissingProfilesByIds} from '@/actions/remote/user';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {MINUTE} from '@/constants/durations';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {changeOpacity, readableOnTint, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {metadataOf} from '@/utils/post';
import {serverNow} from '@/utils/server_time';

import {usePostConfig} from '../post_config';
import {openAcknowledgements} from './sheet';

type Props = {post: PostModel; location: ScreenName; hasReactions: boolean};

const TIME_TO_CHANGE = 5 * MINUTE;

/** A press acknowledges the post, or takes that back within five minutes. A long press lists who did. */
export function Acknowledgements({post, location, hasReactions}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const {viewer} = usePostConfig();
  const {acknowledgements = []} = metadataOf(post);
  const own = acknowledgements.find(({user_id}) => user_id === viewer.id);
  const isMine = ownAcknowledgements.useLatest(serverUrl, post.id, Boolean(own));
  const count = acknowledgements.length - Number(Boolean(own)) + Number(isMine);
  const isAuthor = post.userId === viewer.id;
  const showsCount = isAuthor || count > 0;
  const action = intl.formatMessage({id: 'post_priority.button.acknowledge', defaultMessage: 'Acknowledge'});
  const title = intl.formatMessage({id: 'mobile.acknowledgements.header', defaultMessage: 'Acknowledgements'});

  const toggle = usePreventDoubleTap(async () => {
    if (!isAuthor && !(own && serverNow(serverUrl) - own.acknowledged_at > TIME_TO_CHANGE)) {
      await tellingFailure((isMine ? unacknowledgePost : acknowledgePost)(serverUrl, post.id));
    }
  });

  const showWho = () => {
    if (acknowledgements.length > 0) {
      const userIds = acknowledgements.map(({user_id}) => user_id);
      startDetached(fetchMissingProfilesByIds(serverUrl, userIds), 'Fetching who acknowledged');
      openAcknowledgements(title, {acknowledgements, channelId: post.channelId, location});
    }
  };

  return (
    <>
      <TouchFeedback
        onPress={() => toggle()}
        onLongPress={() => showWho()}
        accessibilityLabel={showsCount ? `${title}: ${count}` : action}
        aria-pressed={isMine}
        style={[styles.button, isMine && styles.ownButton]}
        testID='acknowledgements'
      >
        <VimbraIcon name='check-circle-outline' size={24} style={[styles.ink, isMine && styles.ownInk]} />
        <Text style={[styles.label, styles.ink, isMine && styles.ownInk]}>{showsCount ? count : action}</Text>
      </TouchFeedback>
      {hasReactions && <View style={styles.divider} />}
    </>
  );
}

const TINT = 0.12;
const OWN_INK = '#ffffff';

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 4,
    backgroundColor: changeOpacity(theme.onlineIndicator, TINT),
  },
  ownButton: {backgroundColor: readableWith(OWN_INK, theme.onlineIndicator)},
  label: typography('Body', 100, 'SemiBold'),
  ink: {color: readableOnTint(theme, theme.onlineIndicator, TINT)},
  ownInk: {color: OWN_INK},
  divider: {width: 1, height: 32, marginHorizontal: 8, backgroundColor: changeOpacity(theme.centerChannelColor, 0.16)},
}));
