import {Component, type ReactNode} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {useTheme} from '@/theme/provider';
import {typography, withStandIn} from '@/theme/typography';
import {getFullErrorMessage} from '@/utils/errors';
import {logError} from '@/utils/log';

/** Keeps one broken message from taking the list with it: shows `error` in its place from then on. */
export function ErrorBoundary({error, children}: {error: MessageDescriptor; children?: ReactNode}) {
  return <Boundary fallback={() => <Notice message={error} />}>{children}</Boundary>;
}

function Notice({message}: {message: MessageDescriptor}) {
  const {errorTextColor} = useTheme();
  return (
    <Text style={{...typography(), color: errorTextColor, fontFamily: withStandIn('OpenSans-Italic')}}>
      {useIntl().formatMessage(message)}
    </Text>
  );
}

type Props = {
  fallback: (retry: () => void) => ReactNode;
  /** What the children are to show. With another one they get a new try. */
  subject?: unknown;
  children?: ReactNode;
};

type State = {hasFailed: boolean; subject?: unknown};

/** Logs what its children throw while they are drawn, and draws the fallback in their place. */
export class Boundary extends Component<Props, State> {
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
    return this.state.hasFailed ? this.props.fallback(() => this.setState({hasFailed: false})) : this.props.children;
  }
}
