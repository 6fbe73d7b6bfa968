import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {Button} from '@/components/button';
import {FormattedText} from '@/components/formatted_text';
import {Tag} from '@/components/labels/tag';
import {MenuDivider} from '@/components/menu/menu_divider';
import {INITIAL_PRIORITY} from '@/constants/draft';
import {Screens} from '@/constants/screens';
import {aroundText} from '@/constants/view';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {PriorityOptions} from './options';

const messages = defineMessages({
  title: {id: 'post_priority.picker.title', defaultMessage: 'Message priority'},
  beta: {id: 'post_priority.picker.beta', defaultMessage: 'BETA'},
  cancel: {id: 'post_priority.picker.cancel', defaultMessage: 'Cancel'},
  apply: {id: 'post_priority.picker.apply', defaultMessage: 'Apply'},
});

/** Only "Apply" hands the choice to the composer. */
export function PostPriorityPicker({postPriority = INITIAL_PRIORITY}: PropsOf<typeof Screens.POST_PRIORITY_PICKER>) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const onApply = useCallbackScreen(Screens.POST_PRIORITY_PICKER);
  const [chosen, setChosen] = useState(postPriority);
  const [close] = useOneAtATime(dismissBottomSheet);

  function apply() {
    onApply?.(chosen);
    close();
  }

  const button = {theme, size: 'lg', buttonContainerStyle: styles.button} as const;
  return (
    <FittedSheet screen={Screens.POST_PRIORITY_PICKER} testID='post_priority_picker'>
      <View style={styles.titleRow}>
        <FormattedText {...messages.title} role='heading' style={styles.title} />
        <Tag message={messages.beta} type='info' size='xs' />
      </View>
      <PriorityOptions chosen={chosen} onChange={setChosen} />
      <MenuDivider marginBottom={16} />
      <View style={styles.buttons}>
        <Button {...button} emphasis='tertiary' text={intl.formatMessage(messages.cancel)} onPress={close} />
        <Button {...button} text={intl.formatMessage(messages.apply)} onPress={apply} />
      </View>
    </FittedSheet>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  titleRow: {flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 12},
  title: {...typography('Heading', 600), color: theme.centerChannelColor},
  buttons: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
  button: {flex: 1, minWidth: aroundText(120)},
}));
