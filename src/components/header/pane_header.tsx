import {useOutageWarning} from '@/components/use_outage';
import {navigateBack} from '@/managers/navigation/navigate';

import {Header, type HeaderProps} from './header';

type Props = Omit<HeaderProps, 'warning' | 'showBackButton' | 'onBackPress'> & {isTabletView: boolean};

/** For a screen beside a tablet's channel list. There the list warns of outages, and no back button is needed. */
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
