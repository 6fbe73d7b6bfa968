import {Component, type ReactNode} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {useTheme} from '@/theme/provider';
import {typography, withStandIn} from '@/theme/typography';
import {getFullErrorMessage} from '@/utils/errors';
import {logError} from '@/utils/log';

/** Takes the place of something that could not be drawn. */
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
  /** What the children show. When it changes, children that have failed are drawn again. */
  subject?: unknown;
  children?: ReactNode;
};

type State = {hasFailed: boolean; subject?: unknown};

/**
 * Logs errors that its children throw while they are drawn, and shows the fallback instead, so that one broken message
 * does not take the whole list with it.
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
