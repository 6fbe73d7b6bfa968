import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {Button} from '@/components/button';
import {useServerUrl} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {finishRun} from '../../run_actions';
import {tellingRefusal} from '../../telling_refusal';

const messages = defineMessages({
  title: {id: 'tactoras.tactora_run.finish_run_dialog_title', defaultMessage: 'Finish'},
  question: {
    id: 'tactoras.tactora_run.finish_run_dialog_confirmation',
    defaultMessage: 'Are you sure you want to finish the checklist for all participants?',
  },
  no: {id: 'tactoras.tactora_run.finish_run_dialog_cancel', defaultMessage: 'Cancel'},
  yes: {id: 'tactoras.tactora_run.finish_run_dialog_finish', defaultMessage: 'Finish'},
  button: {id: 'tactoras.tactora_run.finish_run_button', defaultMessage: 'Finish'},
});

/** Asks to finish the run. The screen shows it as finished when the server's event comes. */
export function FinishButton({runId, pendingCount}: {runId: string; pendingCount: number}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [finish, isFinishing] = useOneAtATime(async () => {
    const warning = intl.formatMessage(
      {
        id: 'tactoras.tactora_run.finish_run_dialog_pending_tasks',
        defaultMessage: 'There are {pendingCount} {pendingCount, plural, =1 {task} other {tasks}} pending.',
      },
      {pendingCount},
    );
    const question = intl.formatMessage(messages.question);
    const isSure = await askYesOrNo(intl, {
      ...messages,
      question: pendingCount > 0 ? `${warning}\n\n${question}` : question,
      isDestructive: true,
    });
    if (isSure) {
      await tellingRefusal(serverUrl, runId, finishRun(serverUrl, runId));
    }
  });
  return (
    <View style={{padding: 20}}>
      <Button
        size='lg'
        emphasis='tertiary'
        text={intl.formatMessage(messages.button)}
        disabled={isFinishing}
        onPress={finish}
        testID='tactora_run.finish.button'
      />
    </View>
  );
}
