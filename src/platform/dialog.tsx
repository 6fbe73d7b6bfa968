import {type ReactNode, useEffect, useEffectEvent, useState} from 'react';
import {Modal, Pressable, ScrollView, StyleSheet, Text, View} from 'react-native';

import type {AlertButton} from './alerts';
import {isForeign} from './browser_field';
import {device, useColorScheme} from './device';
import {appearance} from './device/appearance';
import {dropSecondPress} from './focus/double_presses';
import {useSignal} from './signal';

const DIALOG_FONT = 'OpenSans, system-ui, sans-serif';

// VESK's colours. A server's theme decides only whether a dialog is light or dark: its own may be unreadable together.
const COLORS = {
  light: {card: '#ffffff', title: '#001f3f', text: '#3d546c', accent: '#067c7b', danger: '#c4313a', press: '#0000000f'},
  dark: {card: '#12304f', title: '#f3f4f6', text: '#c6c9d2', accent: '#35c8b4', danger: '#ff9494', press: '#ffffff1a'},
};

/** Within this time, a press is still meant for what lay there before the dialog opened by itself. */
const NOTICED_MS = 500;

type Props = {
  title: string;
  message?: string;
  buttons: AlertButton[];
  /**
   * Called on Escape, and on a press beside the dialog. If not given, only a button closes the dialog. Escape then
   * presses the only button, or the one that cancels.
   */
  onCancel?: () => void;
  /** For a dialog that no press has opened. It takes no press before it can have been noticed. */
  opensItself?: boolean;
  /** For a picture or a document, which wants all the room there is. */
  isWide?: boolean;
  children?: ReactNode;
};

/** The browser's counterpart of a system dialog. It stands above everything, and keeps the keyboard's focus inside. */
export function Dialog({title, message, buttons, onCancel, opensItself = false, isWide, children}: Props) {
  const colors = useColors();
  const wayOut = buttons.length === 1 ? buttons[0] : buttons.find(({style}) => style === 'cancel');
  const isNoticed = useIsNoticed(opensItself);
  useAllAttention(onCancel ?? wayOut?.onPress);
  return (
    <Modal transparent animationType='fade' aria-label={title || message}>
      <View style={[styles.backdrop, isWide && styles.thinMargin, !isNoticed && styles.unnoticed]}>
        {/* The card gets the focus first. On a button, the next key of a typing user would press it. */}
        <View
          tabIndex={-1}
          role='alertdialog'
          aria-label={title || message}
          style={[styles.card, isWide && styles.wide, {backgroundColor: colors.card}]}
        >
          {title !== '' && (
            <Text role='heading' style={[styles.title, {color: colors.title}]}>
              {title}
            </Text>
          )}
          <ScrollView style={!isWide && styles.body}>
            {Boolean(message) && <Text style={[styles.message, {color: colors.text}]}>{message}</Text>}
            {children}
          </ScrollView>
          <View style={styles.buttons}>
            {buttons.map((button) => (
              <DialogButton key={button.text} {...button} />
            ))}
          </View>
        </View>
        {onCancel && <Pressable role='none' tabIndex={-1} onPress={onCancel} style={styles.beside} />}
      </View>
    </Modal>
  );
}

function useIsNoticed(opensItself: boolean) {
  const [isNoticed, setIsNoticed] = useState(!opensItself);
  useEffect(() => {
    const timer = setTimeout(() => setIsNoticed(true), NOTICED_MS);
    return () => clearTimeout(timer);
  }, []);
  return isNoticed;
}

function useColors() {
  const systemScheme = useColorScheme();
  return COLORS[useSignal(appearance.onChange, appearance.get) ?? systemScheme];
}

function DialogButton({text, style, onPress}: AlertButton) {
  const colors = useColors();
  return (
    <Pressable
      role='button'
      onPress={() => onPress?.()}
      style={({pressed, hovered}: {pressed: boolean; hovered?: boolean}) => [
        styles.button,
        {outlineColor: colors.accent},
        (pressed || hovered) && {backgroundColor: colors.press},
      ]}
    >
      <Text style={[styles.buttonText, {color: style === 'destructive' ? colors.danger : colors.accent}]}>{text}</Text>
    </Pressable>
  );
}

/** The Escape handlers of all open dialogs, the topmost last. An alert can open above another dialog. */
const openDialogs: (() => void)[] = [];

/**
 * Keeps the focus in the dialog. Not every screen reader does this by itself, and a page that opens beneath may ask for
 * the focus. Escape is also the back key, and must not reach the screen beneath either.
 */
function useAllAttention(onEscape?: () => void) {
  const escape = useEffectEvent(() => onEscape?.());
  useEffect(() => {
    const cancel = () => escape();
    const takeEscape = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && openDialogs.at(-1) === cancel && !isForeign(event.target)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        cancel();
      }
    };
    // The toolkit would turn the focus from an extension's field to the last button, which the next Enter would press.
    const leaveFocus = (event: FocusEvent) => isForeign(event.target) && event.stopPropagation();
    openDialogs.push(cancel);
    setInert();
    window.addEventListener('keydown', takeEscape, true);
    window.addEventListener('focus', leaveFocus, true);
    return () => {
      openDialogs.splice(openDialogs.indexOf(cancel), 1);
      setInert();
      window.removeEventListener('keydown', takeEscape, true);
      window.removeEventListener('focus', leaveFocus, true);
    };
  }, []);
}

function setInert() {
  dropSecondPress();
  document.getElementById('root')?.toggleAttribute('inert', openDialogs.length > 0);
}

const {textScale} = device;

const styles = StyleSheet.create({
  beside: {position: 'absolute', inset: 0, cursor: 'auto'},
  backdrop: {flex: 1, alignItems: 'center', justifyContent: 'center', padding: 28, backgroundColor: '#00000085'},
  unnoticed: {pointerEvents: 'box-only'},
  card: {
    zIndex: 1,
    width: '100%',
    maxWidth: 400,
    maxHeight: '100%',
    gap: 12,
    paddingTop: 24,
    paddingBottom: 12,
    borderRadius: 16,
    outlineStyle: 'solid',
    outlineWidth: 0,
    boxShadow: '0 12px 32px #0000003d',
  },
  thinMargin: {padding: 8},
  wide: {maxWidth: 1000},
  title: {
    paddingHorizontal: 24,
    fontFamily: `OpenSans-SemiBold, ${DIALOG_FONT}`,
    fontSize: 18 * textScale,
    fontWeight: '600',
    lineHeight: 24 * textScale,
  },
  body: {paddingHorizontal: 24},
  message: {fontFamily: DIALOG_FONT, fontSize: 15 * textScale, lineHeight: 22 * textScale},
  buttons: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 4, paddingHorizontal: 12},
  button: {
    minWidth: 64,
    minHeight: 44,
    maxWidth: '100%',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 8,
  },
  buttonText: {
    fontFamily: `OpenSans-SemiBold, ${DIALOG_FONT}`,
    fontSize: 14 * textScale,
    fontWeight: '600',
    textAlign: 'center',
  },
});
