import {useLayoutEffect} from 'react';

import {NavigationButton} from '@/components/header/navigation_button';
import {useOwnRoute} from '@/platform/router';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

export type HeaderButtonProps = {
  text: string;
  onPress: () => void;
  disabled?: boolean;
  isBusy?: boolean;
  hidden?: boolean;
  testID: string;
};

/** Puts a text button at the right of the route's header. */
export function useHeaderButton({text, onPress, disabled, isBusy, hidden, testID}: HeaderButtonProps): void {
  const route = useOwnRoute();
  const press = useLatestCallback(() => onPress());
  useLayoutEffect(() => {
    route.setOptions({
      headerRight: () =>
        !hidden && <NavigationButton text={text} disabled={disabled} isBusy={isBusy} onPress={press} testID={testID} />,
    });
  }, [route, text, disabled, isBusy, hidden, press, testID]);
}
