import {useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import type {PointerEvent} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {VimbraIcon} from '@/components/vimbra_icon';
import {offersActions} from '@/platform/announcer';
import {blendColors, changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {whenCalm} from './when_calm';

/**
 * A row's button for its options, which shows while the mouse or the keyboard is on the row. A finger never meets it;
 * a browser's screen reader does, once the list has come to rest.
 */
export function useOptionsButton(onPress: () => void) {
  // Once there, it stays in the page, so that the focus can return to it from the sheet.
  const [exists, setExists] = useState(false);
  const [isHovered, setIsHovered] = useState(false);
  const [isFocused, setIsFocused] = useState(false);
  const rowProps = {
    // Entering is not told when a sheet above the row has just gone.
    onPointerOver({nativeEvent}: PointerEvent) {
      const isMouse = nativeEvent.pointerType === 'mouse';
      setExists(exists || isMouse);
      setIsHovered(isMouse);
    },
    onPointerLeave: () => setIsHovered(false),
    onKeyUp: () => setExists(true),
    onFocus() {
      setExists(true);
      setIsFocused(true);
    },
    onBlur: () => setIsFocused(false),
  };
  const button = <LateButton exists={exists} isShown={isHovered || isFocused} onPress={onPress} />;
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
  // A browser's row tells only of its own focus.
  const [isFocused, setIsFocused] = useState(false);
  return (
    <PressArea
      onPress={() => onPress()}
      onFocus={() => setIsFocused(true)}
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
    right: 4,
    paddingHorizontal: 5,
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
