import {useLayoutEffect} from 'react';

import {useHeaderAction} from '@/components/header/header_action';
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

/** Puts a text button at the right of the route's header. Enter in a field of one line presses it too. */
export function useHeaderButton({text, onPress, disabled, isBusy, hidden, testID}: HeaderButtonProps): void {
  const route = useOwnRoute();
  const press = useLatestCallback(() => onPress());
  useHeaderAction(disabled || isBusy || hidden ? undefined : press);
  useLayoutEffect(() => {
    route.setOptions({
      headerRight: () =>
        !hidden && <NavigationButton text={text} disabled={disabled} isBusy={isBusy} onPress={press} testID={testID} />,
    });
  }, [route, text, disabled, isBusy, hidden, press, testID]);
}
