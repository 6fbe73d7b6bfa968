import {useOutageWarning} from '@/components/use_outage';
import {navigateBack} from '@/managers/navigation/navigate';

import {Header, type HeaderProps} from './header';

type Props = Omit<HeaderProps, 'warning' | 'showBackButton' | 'onBackPress'> & {isTabletView: boolean};

/** For a screen that a tablet shows beside the channel list, which then warns of outages and needs no way back. */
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
