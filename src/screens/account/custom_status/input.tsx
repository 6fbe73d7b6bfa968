import {useRef} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, Text, TextInput, View} from 'react-native';

import {ClearButton} from '@/components/button/clear_button';
import {CustomStatusExpiry} from '@/components/dates/custom_status_expiry';
import {FormattedText} from '@/components/formatted_text';
import {useHeaderPress} from '@/components/header/header_action';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {CUSTOM_STATUS_TEXT_CHARACTER_LIMIT, CustomStatusDurationEnum} from '@/constants/custom_status';
import {openEmojiPicker} from '@/managers/navigation/openers';
import {device} from '@/platform/device';
import {dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {useCaretAtEnd} from '@/utils/hooks/use_caret_at_end';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {emojiOf, NO_STATUS, type StatusDraft} from './draft';
import {durationLabel, statusMessages} from './messages';
import {StatusIcon} from './status_icon';
import {getPageStyles} from './styles';

export function CustomStatusInput({
  draft,
  onChange,
}: {
  draft: StatusDraft;
  onChange: (change: Partial<StatusDraft>) => void;
}) {
  const intl = useIntl();
  const theme = useTheme();
  const page = getPageStyles(theme);
  const emoji = emojiOf(draft);
  const pressHeader = useHeaderPress();
  const field = useRef<TextInput>(null);
  const autoFocus = device.hasMouse();
  useCaretAtEnd(field, {autoFocus, multiline: true});
  const placeholder = intl.formatMessage({id: 'custom_status.set_status', defaultMessage: 'Set a custom status'});
  const pickEmoji = () => openEmojiPicker((name) => onChange({emoji: name}));
  return (
    <View style={[page.row, styles.row]}>
      <TouchFeedback
        onPress={pickEmoji}
        hitSlop={12}
        accessibilityLabel={intl.formatMessage({id: 'custom_status.choose_emoji', defaultMessage: 'Choose an emoji'})}
        testID='custom_status.emoji.button'
      >
        <StatusIcon emoji={emoji} />
      </TouchFeedback>
      <TextInput
        ref={field}
        multiline
        autoFocus={autoFocus}
        value={draft.text}
        onChangeText={(text) => onChange({text: text.replace('\n', ' ')})}
        aria-label={placeholder}
        placeholder={placeholder}
        placeholderTextColor={dimmedColor(theme)}
        maxLength={CUSTOM_STATUS_TEXT_CHARACTER_LIMIT}
        autoCapitalize='none'
        autoCorrect={false}
        disableFullscreenUI
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        returnKeyType='go'
        blurOnSubmit
        onSubmitEditing={pressHeader}
        underlineColorAndroid='transparent'
        style={[page.text, styles.field]}
        testID='custom_status.status.input'
      />
      {Boolean(emoji) && (
        <View style={styles.clear}>
          <ClearButton
            handlePress={() => onChange(NO_STATUS)}
            accessibilityLabel={intl.formatMessage(statusMessages.clear)}
            testID='custom_status.status.input.clear.button'
          />
        </View>
      )}
    </View>
  );
}

export function ClearAfter({draft, onPress}: {draft: StatusDraft; onPress: () => void}) {
  const intl = useIntl();
  const theme = useTheme();
  const page = getPageStyles(theme);
  const label = durationLabel(draft.duration);
  return (
    <TouchFeedback
      onPress={usePreventDoubleTap(() => onPress())}
      style={page.row}
      testID='custom_status.clear_after.action'
    >
      <FormattedText
        id='mobile.custom_status.clear_after'
        defaultMessage='Clear After'
        style={[page.text, page.fill]}
      />
      {draft.duration === CustomStatusDurationEnum.DATE_AND_TIME ? (
        <CustomStatusExpiry time={draft.expiresAt} style={page.note} />
      ) : (
        label && <Text style={page.note}>{intl.formatMessage(label)}</Text>
      )}
      <VimbraIcon name='chevron-right' size={24} color={dimmedColor(theme)} />
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({
  row: {alignItems: 'flex-start', paddingVertical: 16},
  field: {flex: 1, height: 48, padding: 0, textAlignVertical: 'top', outlineStyle: 'solid', outlineWidth: 0},
  clear: {margin: -8},
});
