import type {ComponentType} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {driver} from './driver';

/** Why a file does not open. `unreadable` lies with the reader and not with the file. */
export type PdfFault = 'missing' | 'empty' | 'damaged' | 'unreadable';

/**
 * Shows a PDF file without a way to copy, save or share it. The view counts the password attempts itself.
 * Nothing that it decrypts is written anywhere.
 */
export interface SecurePdfViewProps {
  /** A path of `files`. */
  source: string;
  /** Each new value is tried once. Set it to `undefined` before the next attempt. */
  password?: string;
  allowLinks: boolean;
  style?: StyleProp<ViewStyle>;
  onLoad: () => void;
  onLoadError: (error: {fault: PdfFault; message: string}) => void;
  onTap: () => void;
  onPasswordRequired: (event: {maxAttempts: number; remainingAttempts: number}) => void;
  onPasswordFailed: (event: {remainingAttempts: number}) => void;
  onPasswordFailureLimitReached: (event: {maxAttempts: number}) => void;
  onLinkPressed: (event: {url: string}) => void;
  onLinkPressedDisabled: () => void;
}

export interface PdfDriver {
  SecurePdfView: ComponentType<SecurePdfViewProps>;
}

export const {SecurePdfView} = driver;
