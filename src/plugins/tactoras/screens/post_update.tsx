/*
 * Lets the user write a status update, choose when the next one is due and optionally finish the
 * run. `PostUpdate` loads what the form starts from, and `UpdateForm` copies the text into its
 * state and mirrors each edit into `unsent`. Posting closes the form at once and goes on in the
 * background. The text therefore stays in `unsent` until the server has accepted it, which lets a
 * later opening or a retry pick it up.
 */
import {useState} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';
import {StyleSheet, Text} from 'react-native';

import {FloatingTextInput} from '@/components/floating_text_input';
import {FormattedText} from '@/components/formatted_text';
import {FloatingSelector} from '@/components/forms/floating_selector';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {OptionItem} from '@/components/option_item';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {useObserved} from '@/database/hooks';
import {getPostById} from '@/database/queries/post';
import {getCurrentUserId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {askYesOrNo, offeringRetry} from '@/managers/alerts';
import {useClose} from '@/managers/navigation/back';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import type {RawTactoraRun} from '@/types/tactora';
import {startDetached} from '@/utils/detached';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {createServerStore} from '@/utils/store';
import {toSeconds} from '@/utils/time';

import {observeRunContents} from '../contents';
import {type AnyRun, runFields} from '../fields';
import {fetchTactoraRun, fetchTactoraRunMetadata, postStatusUpdate} from '../run_actions';
import {FormPage} from './form_page';

/** By run: an update that was typed but not posted. */
const unsent = createServerStore('');

/**
 * The server call gets the chosen time in seconds: 15 minutes become 900, and 7 days become
 * 604800.
 */
const REMINDERS = {
  '15_minutes': toSeconds({minutes: 15}),
  '30_minutes': toSeconds({minutes: 30}),
  '1_hour': toSeconds({hours: 1}),
  '4_hours': toSeconds({hours: 4}),
  '1_day': toSeconds({days: 1}),
  '7_days': toSeconds({days: 7}),
};

type Reminder = keyof typeof REMINDERS;

/**
 * The order of the keys is the order of the options in the selector. Each key must also be in
 * `REMINDERS`, or choosing it has no effect, because `isReminder` turns it down.
 */
const reminderMessages = defineMessages({
  '15_minutes': {id: 'tactoras.post_update.option.15_minutes', defaultMessage: '15 minutes'},
  '30_minutes': {id: 'tactoras.post_update.option.30_minutes', defaultMessage: '30 minutes'},
  '1_hour': {id: 'tactoras.post_update.option.1_hour', defaultMessage: '1 hour'},
  '4_hours': {id: 'tactoras.post_update.option.4_hours', defaultMessage: '4 hours'},
  '1_day': {id: 'tactoras.post_update.option.1_day', defaultMessage: '1 day'},
  '7_days': {id: 'tactoras.post_update.option.7_days', defaultMessage: '7 days'},
});

const messages = defineMessages({
  post: {id: 'tactoras.post_update.post.button', defaultMessage: 'Post'},
  label: {id: 'tactoras.post_update.label', defaultMessage: 'Update message'},
  placeholder: {id: 'tactoras.post_update.placeholder', defaultMessage: 'Enter your update message'},
  nextUpdate: {id: 'tactoras.post_update.label.next_update', defaultMessage: 'Timer for next update'},
  finish: {
    id: 'tactoras.post_update.label.also_mark_run_as_finished',
    defaultMessage: 'Also mark the checklist as finished',
  },
  confirmTitle: {id: 'tactoras.post_update.confirm.title', defaultMessage: 'Confirm finish checklist'},
  cancel: {id: 'tactoras.post_update.confirm.cancel', defaultMessage: 'Cancel'},
  confirm: {id: 'tactoras.post_update.confirm.confirm', defaultMessage: 'Finish'},
  notPosted: {id: 'tactoras.post_update.failed', defaultMessage: "Your update wasn't posted"},
});

/**
 * What is read once when the form opens. `run` is missing if it could not be fetched.
 */
type Opening = {run?: RawTactoraRun; followers: number; message: string};

/** Writes the next status update of a run. */
export function PostUpdate({tactoraRunId}: {tactoraRunId: string}) {
  const {serverUrl, database} = useServer();
  const [opening, setOpening] = useState<Opening>();
  const {reload} = useFetchOnOpen(async () => setOpening(await openUpdate(serverUrl, database, tactoraRunId)));
  const contents = useObserved(() => observeRunContents(database, tactoraRunId), [database, tactoraRunId]);

  // The stored run goes first because it is observed and stays current. The fetched one serves for
  // runs that are not in the database.
  const run = contents?.run ?? opening?.run;
  // Even a stored run has to wait for `opening`: the form copies the message into its state when
  // it mounts, and would ignore one that came later.
  if (!opening) {
    return <LoadingView testID='loader' />;
  }
  // Loading counts as failed only if the run is neither stored nor fetched. A failed fetch alone
  // still lets the user write.
  return run ? (
    <UpdateForm run={run} opening={opening} pendingCount={contents?.pendingCount ?? 0} />
  ) : (
    <LoadFailed onRetry={reload} />
  );
}

/** A new update begins with the text of the last one. */
async function openUpdate(serverUrl: string, database: Database, runId: string): Promise<Opening> {
  // The two requests do not depend on each other, so they run side by side. `fetchOnly` keeps the
  // opening of a form from writing to the database.
  const [metadata, fetched] = await Promise.all([
    fetchTactoraRunMetadata(serverUrl, runId),
    fetchTactoraRun(serverUrl, runId, {fetchOnly: true}),
  ]);
  const run = 'error' in fetched ? undefined : fetched.run;
  // Deleted updates are skipped, so a text that was taken back does not return as the new draft.
  const lastPost = run?.status_posts?.findLast((post) => !post.delete_at);
  const stored = lastPost && (await getPostById(database, lastPost.id));
  // An unsent text wins, and an empty one counts as none. Next comes the last update, if its post
  // is stored, and then the run's reminder template. Failed metadata only sets the followers to 0
  // and does not keep the form from opening.
  return {
    run,
    followers: 'error' in metadata ? 0 : (metadata.metadata.followers?.length ?? 0),
    message: unsent.of(serverUrl, runId).get() || (stored?.message ?? run?.reminder_message_template ?? ''),
  };
}

function UpdateForm({run, opening, pendingCount}: {run: AnyRun; opening: Opening; pendingCount: number}) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const close = useClose();
  const [message, setMessage] = useState(opening.message);
  const [reminder, setReminder] = useState<Reminder>('15_minutes');
  const [finishesRun, setFinishesRun] = useState(false);
  // `run` may be a stored record or the server's raw form, and `runFields` gives both the same
  // field names.
  const {id: runId, name: runName, channelId, teamId} = runFields(run);
  const draft = unsent.of(serverUrl, runId);

  // May run after the form has closed, and once more for each retry. It keeps the message,
  // reminder and toggle from the render in which the button was pressed, so a retry sends the same
  // update.
  async function send() {
    const place = {user_id: await getCurrentUserId(database), channel_id: channelId, team_id: teamId};
    const update = {message, reminder: REMINDERS[reminder], finishRun: finishesRun};
    const result = await postStatusUpdate(serverUrl, runId, update, place);
    // If "On time" is being posted while the user opens the form again and types "Late", the draft
    // no longer equals the sent message and must stay. A failed post also keeps the draft.
    if (!('error' in result) && draft.get() === message) {
      draft.set('');
    }
    return result;
  }

  // Asking and closing both take time, during which the button could be pressed again, so the
  // whole sequence is wrapped. Declining the question leaves the form open and the draft as it
  // was.
  const [post] = useOneAtATime(async () => {
    if (!finishesRun || (await isSureToFinish(intl, runName, pendingCount))) {
      // A text that came from the last update or the template and was never edited is not in the
      // store yet. Without this line it would be lost if posting failed.
      draft.set(message);
      // Not awaited, so a slow server does not hold the form open. A failure shows up as an alert
      // with the offer to try again.
      startDetached(offeringRetry(intl, messages.notPosted, send), 'Posting a status update');
      await close();
    }
  });
  // A message of spaces alone cannot be posted.
  useHeaderButton({
    text: intl.formatMessage(messages.post),
    disabled: !message.trim(),
    onPress: post,
    testID: 'tactoras.post_update.button',
  });

  return (
    <FormPage testID='tactora_post_update.screen'>
      <Recipients runName={runName} opening={opening} />
      <FloatingTextInput
        label={intl.formatMessage(messages.label)}
        placeholder={intl.formatMessage(messages.placeholder)}
        multiline
        multilineInputHeight={300}
        value={message}
        onChangeText={(text) => {
          setMessage(text);
          // Stored at each edit, so the text survives leaving the form without posting. Clearing
          // the field also clears the draft, and the next opening then starts from the last update
          // again.
          draft.set(text);
        }}
      />
      <FloatingSelector
        label={intl.formatMessage(messages.nextUpdate)}
        options={Object.entries(reminderMessages).map(([value, text]) => ({value, text: intl.formatMessage(text)}))}
        selected={reminder}
        onSelected={(option) => !Array.isArray(option) && isReminder(option.value) && setReminder(option.value)}
        testID='tactoras.post_update.selector'
      />
      <OptionItem
        type='toggle'
        label={intl.formatMessage(messages.finish)}
        selected={finishesRun}
        action={setFinishesRun}
        testID='tactoras.post_update.selector.also_mark_run_as_finished'
      />
    </FormPage>
  );
}

/**
 * Tells the user who will get the update. It relies on the run fetched at opening, so without that
 * run no broadcast channels are counted.
 */
function Recipients({runName, opening: {run, followers}}: {runName: string; opening: Opening}) {
  const style = {...typography('Body', 200), color: useTheme().centerChannelColor};
  // The channel ids count only while broadcasting is switched on, since a run can list channels
  // with it off.
  const channels = run?.status_update_broadcast_channels_enabled ? (run.broadcast_channel_ids?.length ?? 0) : 0;
  if (channels + followers === 0) {
    return (
      <FormattedText
        id='tactoras.post_update.intro.no_followers_or_broadcast_channels'
        defaultMessage='This update will be saved to the overview page.'
        style={style}
      />
    );
  }
  // The `select` branches compare text, hence the booleans turned into strings. Two channels and
  // one follower give "2 channels and one direct message". With only one of the two kinds, the "
  // and " is dropped.
  return (
    <FormattedText
      id='tactoras.post_update.intro'
      defaultMessage='This update for the checklist <Bold>{runName}</Bold> will be broadcasted to {hasChannels, select, true {<Bold>{broadcastChannelCount, plural, =1 {one channel} other {{broadcastChannelCount, number} channels}}</Bold>} other {}}{hasFollowersAndChannels, select, true { and } other {}}{hasFollowers, select, true {<Bold>{followersChannelCount, plural, =1 {one direct message} other {{followersChannelCount, number} direct messages}}</Bold>} other {}}.'
      values={{
        runName,
        broadcastChannelCount: channels,
        followersChannelCount: followers,
        hasChannels: String(channels > 0),
        hasFollowers: String(followers > 0),
        hasFollowersAndChannels: String(channels > 0 && followers > 0),
        Bold: (parts) => <Text style={styles.bold}>{parts}</Text>,
      }}
      style={style}
    />
  );
}

/**
 * The tasks are mentioned only if some are left: 1 gives "There is 1 outstanding task", 3 gives
 * "There are 3 outstanding tasks", and 0 leads to the shorter question.
 */
function isSureToFinish(intl: IntlShape, runName: string, outstanding: number) {
  const question =
    outstanding > 0
      ? intl.formatMessage(
          {
            id: 'tactoras.post_update.confirm.message.with_tasks',
            defaultMessage:
              'There {outstanding, plural, =1 {is # outstanding task} other {are # outstanding tasks}}. Are you sure you want to finish the checklist {runName} for all participants?',
          },
          {outstanding, runName},
        )
      : intl.formatMessage(
          {
            id: 'tactoras.post_update.confirm.message',
            defaultMessage: 'Are you sure you want to finish the checklist {runName} for all participants?',
          },
          {runName},
        );
  // The question is passed as finished text because it has values filled in, while the title and
  // the buttons go in as message definitions.
  return askYesOrNo(intl, {title: messages.confirmTitle, question, no: messages.cancel, yes: messages.confirm});
}

/**
 * Narrows the selector's plain string to a key of `REMINDERS`. `Object.hasOwn` ignores inherited
 * names, so "toString" is not taken for a reminder.
 */
function isReminder(value: string): value is Reminder {
  return Object.hasOwn(REMINDERS, value);
}

/**
 * The same type and size as the sentence around it, so that only the weight differs.
 */
const styles = StyleSheet.create({
  bold: typography('Body', 200, 'SemiBold'),
});
