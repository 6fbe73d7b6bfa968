// The editors of the account are modals on a phone. On a tablet they stand in the pane beside the options.
import {type ReactNode} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {TabletTitle} from '@/components/header/tablet_title';
import {type HeaderButtonProps, useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Events} from '@/constants/events';
import {useClose} from '@/managers/navigation/back';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PlainScreen} from '@/managers/navigation/screen_props';
import {device, useIsTablet} from '@/platform/device';
import {events} from '@/platform/events';
import {dropSecondPress, noteFocus} from '@/platform/focus';
import {useIsMounted} from '@/utils/hooks/use_is_mounted';

/** Puts the focus back on the option that opened the editor. Tab can have moved it over other options since. */
let returnToOpener = () => {};

export type EditorProps = {isTablet?: boolean};

export function openEditor(screen: PlainScreen): void {
  if (device.isTablet()) {
    dropSecondPress();
    returnToOpener = noteFocus();
    events.emit(Events.ACCOUNT_SELECT_TABLET_VIEW, screen);
  } else {
    navigateToScreen(screen);
  }
}

/** Closes the editor, as the back key does. Does nothing once something else has taken the editor's place. */
export function useCloseEditor(isTablet = false): () => unknown {
  const isOpen = useIsMounted();
  const closeScreen = useClose();
  return isTablet ? () => isOpen.current && closePane() : closeScreen;
}

export function closePane(): void {
  events.emit(Events.ACCOUNT_SELECT_TABLET_VIEW, '');
  returnToOpener();
}

type Action = {action: MessageDescriptor; onPress: () => void; enabled: boolean; isBusy?: boolean; testID: string};
type FrameProps = EditorProps & Action & {title: MessageDescriptor; children: ReactNode};

/** Gives an editor its saving button: in a title bar of its own, or in the modal's header. */
export function EditorFrame({isTablet, title, children, ...button}: FrameProps) {
  const intl = useIntl();
  const isWide = useIsTablet();
  const action = intl.formatMessage(button.action);
  return (
    <SafeAreaView
      edges={isTablet ? [] : ['bottom', 'left', 'right']}
      style={styles.frame}
      testID={`${button.testID}.screen`}
    >
      {isTablet ? (
        <TabletTitle
          {...button}
          title={intl.formatMessage(title)}
          action={action}
          onClose={isWide ? undefined : closePane}
        />
      ) : (
        <HeaderButton
          text={action}
          onPress={button.onPress}
          disabled={!button.enabled}
          isBusy={button.isBusy}
          testID={`${button.testID}.button`}
        />
      )}
      {children}
    </SafeAreaView>
  );
}

function HeaderButton(props: HeaderButtonProps) {
  useHeaderButton(props);
  return null;
}

const styles = StyleSheet.create({frame: {flex: 1}});
