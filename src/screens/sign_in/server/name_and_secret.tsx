import type {ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';
import Animated, {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import {Field, type FieldRef, useFieldRef} from '../field';
import type {DraftState} from './draft';
import {serverMessages} from './messages';

type Props = {
  form: DraftState;
  nameHelp: string;
  nameField?: FieldRef;
  focusesName?: boolean;
  canShowSecret?: boolean;
  onSubmit: () => void;
};

const ANIMATION_MS = 250;

const messages = defineMessages({
  advanced: {id: 'mobile.components.select_server_view.advancedOptions', defaultMessage: 'Advanced Options'},
  secret: {id: 'mobile.components.select_server_view.sharedSecret', defaultMessage: 'Authentication secret'},
  secretHelp: {
    id: 'mobile.components.select_server_view.sharedSecretHelp',
    defaultMessage: 'The authentication secret shared by the administrator',
  },
});

/** A server's display name and, folded away under it, its secret. */
export function NameAndSecret({form, nameHelp, nameField, focusesName, canShowSecret, onSubmit}: Props) {
  const {showAdvancedOptions, setShowAdvancedOptions} = form;
  const intl = useIntl();
  const secretField = useFieldRef();
  const name = form.bind('displayName');
  return (
    <View style={styles.fields}>
      <Field
        {...name}
        ref={nameField}
        label={intl.formatMessage(serverMessages.displayName)}
        helpText={name.error ? undefined : nameHelp}
        autoFocus={focusesName}
        selectTextOnFocus={focusesName}
        returnKeyType={showAdvancedOptions ? 'next' : 'done'}
        onSubmitEditing={() => (showAdvancedOptions ? secretField.current?.focus() : onSubmit())}
        testID='server_form.server_display_name.input'
      />
      <AdvancedOptionsToggle
        isOpen={showAdvancedOptions}
        onPress={() => setShowAdvancedOptions(!showAdvancedOptions)}
      />
      {showAdvancedOptions && (
        <Unfolding>
          <Field
            {...form.bind('preauthSecret')}
            ref={secretField}
            label={intl.formatMessage(messages.secret)}
            helpText={intl.formatMessage(messages.secretHelp)}
            hasEye={canShowSecret}
            secureTextEntry
            autoComplete='off'
            returnKeyType='done'
            onSubmitEditing={onSubmit}
            testID='server_form.preauth_secret.input'
          />
        </Unfolding>
      )}
    </View>
  );
}

function AdvancedOptionsToggle({isOpen, onPress}: {isOpen: boolean; onPress: () => void}) {
  const intl = useIntl();
  const color = useTheme().linkColor;
  const turning = useAnimatedStyle(() => ({
    transform: [{rotate: withTiming(isOpen ? '180deg' : '0deg', {duration: ANIMATION_MS})}],
  }));
  return (
    <TouchFeedback onPress={onPress} aria-expanded={isOpen} hitSlop={12} style={styles.toggle}>
      <Animated.View style={turning}>
        <VimbraIcon name='chevron-down' size={20} color={color} />
      </Animated.View>
      <Text style={[typography('Body', 75, 'SemiBold'), {color}]}>{intl.formatMessage(messages.advanced)}</Text>
    </TouchFeedback>
  );
}

/** No `entering` animation: in a browser that starts hidden, and a hidden field cannot take the focus. */
function Unfolding({children}: {children: ReactNode}) {
  const shown = useSharedValue(0);
  useDidMount(() => shown.set(withTiming(1, {duration: ANIMATION_MS})));
  const style = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{rotateX: `${90 * (1 - shown.get())}deg`}],
  }));
  return <Animated.View style={style}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  fields: {gap: 16},
  toggle: {flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 4, outlineOffset: 2},
});
