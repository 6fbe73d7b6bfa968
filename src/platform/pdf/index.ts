import type {ComponentType} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {driver} from './driver';

/** Shows a PDF file without a way to copy, save or share it. The view counts the password attempts itself. */
export interface SecurePdfViewProps {
  source: string;
  password?: string;
  allowLinks: boolean;
  style?: StyleProp<ViewStyle>;
  onLoad: () => void;
  onLoadError: (error: {message: string}) => void;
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
