/*
 * Offers the buttons to stop an answer and to have it written anew. Stopping takes effect at once,
 * while repeating first asks the user, because it discards the present text. Which buttons appear
 * is up to the caller, who leaves out the handler of an action that is not possible now.
 */
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {Button} from '@/components/button';
import {askYesOrNo} from '@/managers/alerts';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {onStop?: () => unknown; onRegenerate?: () => unknown};

const messages = defineMessages({
  stop: {id: 'agents.controls.stop', defaultMessage: 'Stop Generating'},
  regenerate: {id: 'agents.controls.regenerate', defaultMessage: 'Regenerate'},
});

const CONFIRMATION = defineMessages({
  title: {id: 'agents.regenerate.confirm_title', defaultMessage: 'Regenerate Response'},
  question: {
    id: 'agents.regenerate.confirm_message',
    defaultMessage: 'This will clear the current response and generate a new one. Continue?',
  },
  no: {id: 'agents.regenerate.cancel', defaultMessage: 'Cancel'},
  yes: {id: 'agents.regenerate.confirm', defaultMessage: 'Regenerate'},
});

/** Shows a button for each handler that is given. */
export function ControlsBar({onStop, onRegenerate}: Props) {
  const intl = useIntl();
  // Hooks must run in every render, even when a button is not shown, hence the optional call.
  const stop = usePreventDoubleTap(() => onStop?.());
  // The guard wraps the question as well, so a quick second press does not ask twice. If the user
  // declines, `onRegenerate` is not called.
  const regenerate = usePreventDoubleTap(async () => {
    if (await askYesOrNo(intl, {...CONFIRMATION, isDestructive: true})) {
      await onRegenerate?.();
    }
  });
  return (
    <View style={styles.bar}>
      {onStop && (
        <Button
          size='s'
          emphasis='tertiary'
          iconName='close-circle-outline'
          text={intl.formatMessage(messages.stop)}
          onPress={stop}
          testID='agents.controls_bar.stop_button'
        />
      )}
      {onRegenerate && (
        <Button
          size='s'
          emphasis='tertiary'
          iconName='refresh'
          text={intl.formatMessage(messages.regenerate)}
          onPress={regenerate}
          testID='agents.controls_bar.regenerate_button'
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({bar: {flexDirection: 'row', gap: 8, marginTop: 8}});
