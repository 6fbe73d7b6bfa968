import {Component, type ReactNode} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {useTheme} from '@/theme/provider';
import {typography, withStandIn} from '@/theme/typography';
import {getFullErrorMessage} from '@/utils/errors';
import {logError} from '@/utils/log';

/** Stands in the place of what could not be drawn. */
export function ErrorNotice({message}: {message: MessageDescriptor}) {
  const {errorTextColor} = useTheme();
  return (
    <Text style={{...typography(), color: errorTextColor, fontFamily: withStandIn('OpenSans-Italic')}}>
      {useIntl().formatMessage(message)}
    </Text>
  );
}

type Props = {
  fallback: ReactNode | ((retry: () => void) => ReactNode);
  /** What the children are to show. With another one they get a new try. */
  subject?: unknown;
  children?: ReactNode;
};

type State = {hasFailed: boolean; subject?: unknown};

/**
 * Logs what its children throw while they are drawn, and draws the fallback in their place. So one broken message does
 * not take the list with it.
 */
export class ErrorBoundary extends Component<Props, State> {
  state = {hasFailed: false, subject: this.props.subject};

  static getDerivedStateFromProps({subject}: Props, state: State) {
    return subject === state.subject ? null : {hasFailed: false, subject};
  }

  static getDerivedStateFromError() {
    return {hasFailed: true};
  }

  componentDidCatch(error: unknown) {
    logError('Error in ErrorBoundary:', getFullErrorMessage(error));
  }

  render() {
    const {fallback, children} = this.props;
    if (!this.state.hasFailed) {
      return children;
    }
    return typeof fallback === 'function' ? fallback(() => this.setState({hasFailed: false})) : fallback;
  }
}
