import {useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import type {PointerEvent} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {VimbraIcon} from '@/components/vimbra_icon';
import {offersActions} from '@/platform/announcer';
import {isOnControlByKeys} from '@/platform/focus';
import {blendColors, changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {whenCalm} from './when_calm';

/** What a row keeps free at its right edge where there is a mouse: the button must not cover the text. */
export const ROOM_FOR_OPTIONS = 32;

/**
 * A button that opens the options of a row. It shows while the mouse or the keyboard focus is on the row, and never for
 * a finger. In a browser it is also added, unseen, once the list has come to rest, for screen readers.
 */
export function useOptionsButton(onPress: () => void) {
  // Once added, the button stays in the page, so that the focus can return to it when the sheet closes.
  const [exists, setExists] = useState(false);
  const [isHovered, setIsHovered] = useState(false);
  const [hasKeys, setHasKeys] = useState(false);
  const rowProps = {
    // `onPointerEnter` does not fire when a sheet above the row has just closed.
    onPointerOver({nativeEvent}: PointerEvent) {
      const isMouse = nativeEvent.pointerType === 'mouse';
      setExists(exists || isMouse);
      setIsHovered(isMouse);
    },
    onPointerLeave: () => setIsHovered(false),
    // `onFocus` does not tell that somebody uses the keyboard: a finger or the mouse moves the focus, too. And a
    // reaction that has the focus may be removed, and then `onBlur` is never called.
    onKeyUp() {
      setExists(true);
      setHasKeys(true);
    },
    onFocus: () => setExists(true),
    onBlur: () => setHasKeys(false),
  };
  const button = <LateButton exists={exists} isShown={isHovered || hasKeys} onPress={onPress} />;
  return {rowProps, isHovered, button};
}

type Props = {isShown: boolean; onPress: () => void};

function LateButton({exists, ...props}: Props & {exists: boolean}) {
  const [isCalm, setIsCalm] = useState(false);
  useEffect(() => (offersActions ? undefined : whenCalm(() => setIsCalm(true))), []);
  return (exists || isCalm) && <OptionsButton {...props} />;
}

function OptionsButton({isShown, onPress}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const [isFocused, setIsFocused] = useState(false);
  return (
    <PressArea
      onPress={() => onPress()}
      // The focus also comes back when a menu closes that was opened with the mouse.
      onFocus={() => setIsFocused(isOnControlByKeys())}
      onBlur={() => setIsFocused(false)}
      accessibilityLabel={intl.formatMessage({id: 'post_info.options', defaultMessage: 'Message options'})}
      style={({hovered}) => [styles.button, hovered && styles.hovered, !isShown && !isFocused && styles.hidden]}
      testID='post.options.button'
    >
      {(isShown || isFocused) && <VimbraIcon name='dots-horizontal' size={18} style={styles.icon} />}
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {
    position: 'absolute',
    top: 3,
    right: 2,
    paddingHorizontal: 4,
    paddingVertical: 3,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
  },
  hovered: {backgroundColor: blendColors(theme.centerChannelBg, theme.centerChannelColor, 0.08)},
  hidden: {opacity: 0, pointerEvents: 'none'},
  icon: {color: dimmedColor(theme)},
}));
