import {memo, useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {Text} from 'react-native';
import {map, switchMap} from 'rxjs';

import {fetchMissingProfilesByIds, fetchMissingProfilesByUsernames} from '@/actions/remote/user';
import {FormattedText} from '@/components/formatted_text';
import {Markdown} from '@/components/markdown';
import {FormattedMarkdownText} from '@/components/markdown/formatted_markdown_text';
import {spokenText} from '@/components/markdown/spoken_text';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {queryPostsById} from '@/database/queries/post';
import {queryUsersByIdsOrUsernames} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {formForReader} from '@/utils/intl';
import {propsOf} from '@/utils/post';
import {
  generateCombinedPost,
  getPostIdsForCombinedUserActivityPost,
  isUserActivityProp,
  type UserActivityProp,
} from '@/utils/user_activity';

import {PostFrame} from '../post/frame';
import {mayDelete, openPostOptions} from '../post/presses';
import {usePostConfig} from '../post_config';
import {getSystemTextStyle} from '../system_text';
import {systemMessages} from './activity_messages';
import {type ActivitySentence, activitySentences, formatActivity} from './activity_sentences';
import {SystemAvatar, SystemHeader} from './system_header';

/** `postId` is the key of the row, which is made of the ids of all its posts. */
type Props = {postId: string; location: ScreenName; showJoinLeave: boolean; testID: string};

const NO_ACTIVITY: UserActivityProp = {allUserIds: [], allUsernames: [], messageData: []};

/** One row for a run of posts about who came and went. */
export const CombinedUserActivity = memo(function CombinedUserActivity({
  postId,
  location,
  showJoinLeave,
  testID,
}: Props) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const {viewer} = usePostConfig();
  const {
    post,
    activity = NO_ACTIVITY,
    users = [],
  } = useObserved(() => observeActivity(database, postId), [database, postId]) ?? {};

  useEffect(() => {
    startDetached(fetchMissingProfilesByIds(serverUrl, activity.allUserIds), 'Fetching users');
    startDetached(fetchMissingProfilesByUsernames(serverUrl, activity.allUsernames), 'Fetching users');
  }, [serverUrl, activity]);

  if (!post?.channel_id) {
    return null;
  }

  const showOptions = async () => {
    if (await mayDelete(database, {channelId: post.channel_id, userId: ''})) {
      await openPostOptions({
        sourceScreen: location,
        post: {...post, props: {...post.props, user_activity_posts: undefined}},
      });
    }
  };

  const sentences = activitySentences(activity.messageData, {viewer, users, showJoinLeave, intl});
  return (
    <PostFrame
      label={sentences.map((sentence) => spokenText(formatActivity(sentence, intl))).join(' ')}
      avatar={<SystemAvatar />}
      onLongPress={showOptions}
      testID={`${testID}.${post.id}`}
    >
      <SystemHeader createAt={post.create_at} />
      {sentences.map((sentence) => (
        <LastUsers key={sentence.key} sentence={sentence} channelId={post.channel_id} location={location} />
      ))}
    </PostFrame>
  );
});

/** What the row with this key shows: its posts combined into one, and the people named in them. */
export function observeActivity(database: Database, key: string) {
  return queryPostsById(database, getPostIdsForCombinedUserActivityPost(key), 'desc')
    .observe(['props', 'message'])
    .pipe(
      switchMap((posts) => {
        const post = generateCombinedPost(key, posts);
        const {user_activity: given} = propsOf(post);
        const activity = isUserActivityProp(given) ? given : NO_ACTIVITY;
        return queryUsersByIdsOrUsernames(database, activity.allUserIds, activity.allUsernames)
          .observe(['username'])
          .pipe(map((users) => ({post, activity, users})));
      }),
    );
}

type LastUsersProps = {sentence: ActivitySentence; channelId: string; location: ScreenName};

/** With three names or more, the sentence shows the first name and a count. A press on the count shows all names. */
function LastUsers({sentence, ...place}: LastUsersProps) {
  const {names, actor, postType} = sentence;
  const intl = useIntl();
  const theme = useTheme();
  const [isExpanded, setIsExpanded] = useState(false);
  const shared = {...place, baseTextStyle: getSystemTextStyle(theme)};

  if (isExpanded || names.length < 3) {
    return <Markdown {...shared} value={formatActivity(sentence, intl)} />;
  }
  return (
    <Text style={shared.baseTextStyle}>
      <FormattedMarkdownText
        {...shared}
        id='last_users_message.first'
        defaultMessage='{firstUser} and '
        values={{firstUser: names[0]}}
      />{' '}
      <FormattedText
        id='last_users_message.others'
        defaultMessage='{numOthers} others '
        values={{numOthers: names.length - 1}}
        onPress={() => setIsExpanded(true)}
        style={{color: theme.linkColor}}
      />
      <FormattedMarkdownText
        {...shared}
        {...formForReader(systemMessages[postType], sentence.includesViewer, intl)}
        values={{actor}}
      />
    </Text>
  );
}
