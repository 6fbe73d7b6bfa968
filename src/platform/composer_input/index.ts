import type {ComponentType, ReactNode, Ref} from 'react';
import type {Role, StyleProp, TextStyle, ViewStyle} from 'react-native';

import type {PickedFile} from '../pickers';
import {driver} from './driver';

export interface ComposerInputProps {
  ref?: Ref<ComposerInputRef>;
  value: string;
  onChangeText: (text: string) => void;
  onSelectionChange: (end: number) => void;
  onFocus: () => void;
  onBlur: () => void;
  /** Some files of one paste can fail while others arrive. */
  onPasteFiles: (event: PastedFiles) => void;
  allowCopyPaste: boolean;
  editable?: boolean;
  /** Called for Enter in a browser. On a phone, a hardware keyboard's Enter goes to `keyboard.onKeyCommand`. */
  onEnter?: () => void;
  /**
   * Sends what was typed, and ended with Enter, before the field was there. Answers `undefined` if that has to wait in
   * the field for another Enter.
   */
  sendEarly?: (message: string) => Promise<unknown> | undefined;
  /** If given, Enter breaks the line, and Ctrl+Enter calls this in a browser. */
  onCtrlEnter?: () => void;
  /** While true, a browser with a mouse focuses the field at first, and again whenever nothing else has the focus. */
  wantsFocus?: boolean;
  /** The thread or channel that the field writes to, as `catchTyping` names it. */
  placeId?: string;
  /** Also the field's name for a screen reader. */
  placeholder: string;
  placeholderColor: string;
  keyboardAppearance: 'light' | 'dark';
  minHeight: number;
  /** Beyond it the field scrolls. */
  maxHeight: number;
  style?: StyleProp<TextStyle>;
  nativeID: string;
  testID: string;
}

export type PastedFiles = {failed: boolean; files: PickedFile[]};

export interface ComposerInputRef {
  focus(): void;
  blur(): void;
  /** May be called together with a change of `value`: it then holds for the new text. */
  setSelection(start: number, end: number): void;
  viewId(): number | undefined;
}

export type KeepFocusProps = {children?: ReactNode; style?: StyleProp<ViewStyle>};

export type ListKey = 'up' | 'down' | 'enter' | 'tab' | 'escape';

export type ListControl = {
  /** The native ids of the list and of its marked row, for a screen reader. */
  listId: string;
  activeId: string | undefined;
  /** Answers whether it has used the key, which then reaches nobody else. */
  onKey: (key: ListKey) => boolean;
};

export interface ComposerInputDriver {
  ComposerInput: ComponentType<ComposerInputProps>;
  /**
   * Keeps the focus in the field when something inside is pressed, and brings it there. A browser would otherwise close
   * suggestions first.
   */
  KeepFocus: ComponentType<KeepFocusProps>;
  /** Lets the keys of the focused field operate a list of suggestions. Android reports no hardware keys. */
  useListKeys: (list: ListControl | undefined) => void;
  /** The role of such a list. */
  LIST_ROLE: Role;
  /**
   * Catches what is typed while a thread or channel opens, and gives it to its composer, or to `keep` if the user
   * leaves before that comes. Without a `placeId`, it goes to the field that has the focus on the page that opens.
   * `sendsEarly` is false for a place that the user has not named, as after a press on its team: there, Enter sends
   * nothing unseen.
   */
  catchTyping: (placeId?: string, options?: {keep?: (text: string) => unknown; sendsEarly?: boolean}) => void;
  /**
   * Holds what is typed until `catchTyping` names its place, or the returned function drops it. Calls `onLeave` when
   * the user goes to a field to write there.
   */
  holdTyping: (onLeave: () => void) => () => void;
  /** Says that a thread or channel has no composer, until the returned function is called. */
  refuseTyping: (placeId: string) => () => void;
}

export const {catchTyping, ComposerInput, holdTyping, KeepFocus, LIST_ROLE, refuseTyping, useListKeys} = driver;
