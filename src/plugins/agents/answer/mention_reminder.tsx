/*
 * Turns a reminder post into an offer to call the named agent to another message, or into the
 * post's plain text if that cannot be offered. The outer component reads the post's props and
 * looks the target up in the database; the inner one sends the request and shows its outcome. The
 * offer gives way to a confirmation as soon as either the shared store or the database says that
 * the agent was called.
 */
import {useState} from 'react';
import {Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {useObserved, useRecord} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observePost} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {propsOf} from '@/utils/post';
import {createServerStore} from '@/utils/store';
import {ensureString} from '@/utils/type_tests';

import {loopInAgent} from '../answer_actions';
import {observeIsLoopedIn} from '../loop_in';

/** By post id: whether this device has called an agent to the post. The agent may not have begun its answer yet. */
const calls = createServerStore(false);

/**
 * Both the offer and the confirmation carry this id, so finding it does not tell which of them is
 * on the screen.
 */
const TEST_ID = 'agents.agent_mention_reminder_post';

/**
 * Says that agents answer only when they are mentioned, and offers to call one to the message that lacks the mention.
 * The offer needs a message of the same channel: a press must not hand an agent what was written elsewhere.
 */
export function AgentMentionReminderPost(props: {post: PostModel}) {
  const post = useRecord(props.post);
  const styles = getStyles(useTheme());
  const {database} = useServer();
  // These values come with the post and may be missing or of another type, hence `ensureString`
  // before each use.
  const {bot_username: username, bot_display_name: displayName, target_post_id: targetId} = propsOf(post);
  const agent = {username: ensureString(username), targetId: ensureString(targetId)};
  const target = useObserved(() => observePost(database, agent.targetId), [database, agent.targetId]);
  // An unknown target has no channel id to match, so the plain message also shows while the target
  // is not in the database. A display name of only spaces is trimmed to nothing and gives way to
  // the username.
  return agent.username && target?.channelId === post.channelId ? (
    <Offer {...agent} reminder={post} botDisplayName={ensureString(displayName).trim() || agent.username} />
  ) : (
    <Text style={styles.text}>{post.message}</Text>
  );
}

/**
 * `reminder` is the post being drawn, `targetId` the message that the agent is called to.
 */
type OfferProps = {reminder: PostModel; username: string; targetId: string; botDisplayName: string};

function Offer({reminder, username, targetId, botDisplayName}: OfferProps) {
  const {serverUrl, database} = useServer();
  const styles = getStyles(useTheme());
  // Kept outside the component, so the confirmation survives when the post is unmounted and drawn
  // again.
  const called = calls.of(serverUrl, targetId);
  const isCalled = called.useValue();
  // Covers what the store cannot know, such as a call that was made before the app was started
  // again.
  const isLoopedIn = useObserved(
    () => observeIsLoopedIn(database, reminder, username),
    [database, reminder.id, username],
  );
  const [hasFailed, setHasFailed] = useState(false);
  const values = {botDisplayName};

  // The outcome arrives as a value: a result with an `error` key leaves the link in place for
  // another try, any other result switches to the confirmation through the store.
  const [loopIn, isPending] = useOneAtATime(async () => {
    // Takes the old error away while the new request runs.
    setHasFailed(false);
    const result = await loopInAgent(serverUrl, targetId, username);
    if ('error' in result) {
      setHasFailed(true);
    } else {
      called.set(true);
    }
  });

  if (isCalled || isLoopedIn) {
    return (
      <FormattedText
        id='agents.agent_mention_reminder_done'
        defaultMessage='Looped in @{botDisplayName}.'
        values={values}
        style={styles.text}
        testID={TEST_ID}
      />
    );
  }
  return (
    <View testID={TEST_ID}>
      <Text style={styles.text}>
        <FormattedText
          id='agents.agent_mention_reminder_prefix'
          defaultMessage='To respond to an agent you must @mention them. '
        />
        <FormattedText
          id='agents.agent_mention_reminder_link'
          defaultMessage='click here to loop in @{botDisplayName}'
          values={values}
          onPress={loopIn}
          style={[styles.link, isPending && styles.pending]}
          testID={`${TEST_ID}.loop_in_link`}
        />
      </Text>
      {hasFailed && (
        <FormattedText
          id='agents.agent_mention_reminder_error'
          defaultMessage='Failed to loop in @{botDisplayName}. Please try again.'
          values={values}
          style={styles.error}
        />
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  text: {...typography('Body', 75), color: dimmedColor(theme)},
  link: {color: theme.linkColor, textDecorationLine: 'underline'},
  pending: {opacity: 0.6},
  error: {...typography('Body', 75), color: theme.errorTextColor},
}));
