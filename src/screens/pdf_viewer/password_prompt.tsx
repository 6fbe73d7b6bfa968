import {useState} from 'react';
import {defineMessages, FormattedMessage, useIntl} from 'react-intl';
import {Text, TextInput} from 'react-native';

import {Button} from '@/components/button';
import {VimbraIcon} from '@/components/vimbra_icon';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {changeOpacity, dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

export type Attempts = {max: number; remaining: number};

const messages = defineMessages({
  enter: {id: 'mobile.pdf_viewer.enter_password', defaultMessage: 'Please enter the password to unlock it.'},
  limitReached: {
    id: 'mobile.pdf_viewer.password_limit_reached',
    defaultMessage: 'You’ve entered the wrong password too many times.',
  },
  password: {id: 'mobile.pdf_viewer.password', defaultMessage: 'Password'},
  unlock: {id: 'mobile.pdf_viewer.unlock', defaultMessage: 'Unlock'},
});

export function PasswordPrompt({attempts, onPassword}: {attempts: Attempts; onPassword: (password: string) => void}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {max, remaining} = attempts;
  const isOver = remaining === 0;
  // After a wrong password the field is empty again.
  const [typed, setTyped] = useState({text: '', remaining});
  const input = typed.remaining === remaining ? typed.text : '';

  const hint = intl.formatMessage(messages.enter);
  const label = intl.formatMessage(messages.password);
  return (
    <KeyboardAwareScrollView
      style={styles.cover}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps='handled'
      testID='pdf_viewer.password'
    >
      <VimbraIcon name='lock-outline' size={52} color={theme.centerChannelColor} />
      <Text style={styles.text}>
        <FormattedMessage
          id='mobile.pdf_viewer.password_required'
          defaultMessage='This document is password protected.'
        />
      </Text>
      <Text aria-live='polite' style={[styles.text, isOver && styles.over]}>
        {isOver
          ? intl.formatMessage(messages.limitReached)
          : remaining < max
            ? intl.formatMessage(
                {
                  id: 'mobile.pdf_viewer.password_failed',
                  defaultMessage:
                    'Incorrect password. You have {count} {count, plural, one {attempt} other {attempts}} remaining.',
                },
                {count: remaining},
              )
            : hint}
      </Text>
      <TextInput
        value={input}
        onChangeText={(text) => setTyped({text, remaining})}
        onSubmitEditing={() => input.trim() && onPassword(input.trim())}
        blurOnSubmit={false}
        autoFocus
        editable={!isOver}
        secureTextEntry
        autoComplete='off'
        autoCapitalize='none'
        autoCorrect={false}
        textContentType='password'
        returnKeyType='done'
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        placeholder={label}
        placeholderTextColor={dimmedColor(theme)}
        accessibilityLabel={label}
        accessibilityHint={hint}
        style={styles.input}
        testID='pdf_password_input'
      />
      <Button
        text={intl.formatMessage(messages.unlock)}
        iconName='key-variant'
        size='m'
        emphasis='primary'
        disabled={isOver || input === ''}
        onPress={() => onPassword(input.trim())}
        hitSlop={10}
        testID='pdf_password_unlock'
      />
    </KeyboardAwareScrollView>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  cover: {position: 'absolute', inset: 0, backgroundColor: theme.centerChannelBg},
  content: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 24},
  text: {...typography('Body', 200), textAlign: 'center', color: theme.centerChannelColor},
  over: {color: theme.errorTextColor},
  input: {
    ...typography('Body', 200),
    lineHeight: undefined,
    width: '80%',
    maxWidth: 400,
    height: 40,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
    textAlign: 'center',
    color: theme.centerChannelColor,
  },
}));
