import {Component, type ReactNode} from 'react';
import {Text} from 'react-native';

import type {Theme} from '@/constants/themes';
import {typography} from '@/theme/typography';
import {getFullErrorMessage} from '@/utils/errors';
import {logError} from '@/utils/log';

type Props = {error: string; theme: Theme; children?: ReactNode};

/** Keeps one broken message from taking the list with it: shows `error` in its place from then on. */
export class ErrorBoundary extends Component<Props, {hasFailed: boolean}> {
  state = {hasFailed: false};

  static getDerivedStateFromError() {
    return {hasFailed: true};
  }

  componentDidCatch(error: unknown) {
    logError('Error in ErrorBoundary:', getFullErrorMessage(error));
  }

  render() {
    const {error, theme, children} = this.props;
    if (this.state.hasFailed) {
      return <Text style={{...typography(), color: theme.errorTextColor, fontFamily: 'OpenSans-Italic'}}>{error}</Text>;
    }
    return children;
  }
}
