import {useIntl} from 'react-intl';
import {Text} from 'react-native';
import {map, of, switchMap} from 'rxjs';

import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeCount} from '@/database/queries/count';
import {observePost, observePostAuthor, queryPostReplies} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {postUserDisplayName} from '@/utils/post';

import {usePostConfig} from '../../post_config';
import {openThread} from '../presses';
import {spokenReplies} from '../spoken_post';

/** Shows the number of replies. A press opens the thread. */
export function HeaderReply({post, location}: {post: PostModel; location: ScreenName}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const rootId = post.rootId || post.id;
  const count = useObserved(() => observeCount(queryPostReplies(database, rootId)), [database, rootId]);
  const open = () => openThread(serverUrl, post, location);

  return count ? (
    <TouchFeedback
      onPress={open}
      hitSlop={8}
      style={styles.button}
      accessibilityLabel={spokenReplies(intl, count)}
      testID='post_header.reply'
    >
      <VimbraIcon name='reply-outline' style={styles.icon} />
      <Text style={styles.count}>{count}</Text>
    </TouchFeedback>
  ) : null;
}

/** Names the author of the thread above a reply whose root is not right above it. */
export function HeaderCommentedOn({rootId}: {rootId: string}) {
  const {locale} = useIntl();
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const {enablePostUsernameOverride} = usePostConfig();
  const name = useObserved(
    () =>
      observePost(database, rootId).pipe(
        switchMap((root) =>
          root
            ? observePostAuthor(database, root).pipe(
                map((author) => author && postUserDisplayName(root, author, enablePostUsernameOverride)),
              )
            : of(undefined),
        ),
      ),
    [database, rootId, enablePostUsernameOverride],
  );
  if (!name) {
    return null;
  }
  const possessive = name.endsWith('s') ? "'" : "'s";
  return (
    <FormattedText
      id='post_body.commentedOn'
      defaultMessage='Commented on {name}{apostrophe} message: '
      values={{name, apostrophe: locale.toLowerCase().startsWith('en') ? possessive : ''}}
      style={styles.commentedOn}
      testID='post_header.commented_on'
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {flexDirection: 'row', alignItems: 'center', gap: 2, marginLeft: 'auto'},
  icon: {fontSize: 18, color: theme.linkColor},
  count: {...typography('Body', 75), color: theme.linkColor},
  commentedOn: {...typography(), marginBottom: 3, color: dimmedColor(theme)},
}));
