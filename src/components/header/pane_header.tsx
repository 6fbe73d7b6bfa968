import {useOutageWarning} from '@/components/use_outage';
import {navigateBack} from '@/managers/navigation/navigate';

import {Header, type HeaderProps} from './header';

type Props = Omit<HeaderProps, 'warning' | 'showBackButton' | 'onBackPress'> & {isTabletView: boolean};

/** Of a screen that a tablet shows beside the channel list. There the list warns of an outage, and nothing leads back. */
export function PaneHeader({isTabletView, ...props}: Props) {
  const warning = useOutageWarning();
  return (
    <Header
      {...props}
      warning={isTabletView ? undefined : warning}
      showBackButton={!isTabletView}
      onBackPress={navigateBack}
    />
  );
}
