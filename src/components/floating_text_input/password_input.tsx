import {useState} from 'react';
import {useIntl} from 'react-intl';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {FloatingTextInput, type FloatingTextInputProps} from '.';
import {VimbraIcon} from '../vimbra_icon';

/** A field that hides its text until the eye at its end is pressed. */
export function PasswordInput(props: FloatingTextInputProps) {
  const intl = useIntl();
  const themeInForce = useTheme();
  const {theme = themeInForce} = props;
  const [isVisible, setIsVisible] = useState(false);
  const eyeLabel = isVisible
    ? intl.formatMessage({id: 'password_input.hide', defaultMessage: 'Hide what is typed'})
    : intl.formatMessage({id: 'password_input.show', defaultMessage: 'Show what is typed'});

  return (
    <FloatingTextInput
      {...props}
      rawInput
      secureTextEntry={!isVisible}
      keyboardType={isVisible ? 'visible-password' : 'default'}
      endAdornment={
        <TouchFeedback onPress={() => setIsVisible(!isVisible)} hitSlop={8} accessibilityLabel={eyeLabel}>
          <VimbraIcon name={isVisible ? 'eye-off-outline' : 'eye-outline'} size={20} color={dimmedColor(theme)} />
        </TouchFeedback>
      }
    />
  );
}
