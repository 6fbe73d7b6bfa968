import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {TABLET_HEADER_HEIGHT} from '@/constants/view';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

import {useHeaderAction} from './header_action';
import {NavigationButton, type NavigationButtonProps} from './navigation_button';

type Props = Pick<NavigationButtonProps, 'count' | 'iconName' | 'isBusy' | 'testID'> & {
  title: string;
  action?: string;
  onPress?: () => void;
  enabled?: boolean;
  /** Adds a "Cancel" button, for a pane that has nothing beside it. */
  onClose?: () => void;
};

/** The title bar of a tablet's side pane. */
export function TabletTitle({title, action, onPress, enabled = true, onClose, testID, ...button}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const press = useLatestCallback(() => onPress?.());
  useHeaderAction(enabled && !button.isBusy ? press : undefined);
  return (
    <View style={styles.bar}>
      {onClose && (
        <View style={styles.close}>
          <NavigationButton
            text={intl.formatMessage({id: 'mobile.post.cancel', defaultMessage: 'Cancel'})}
            onPress={onClose}
            color={theme.buttonBg}
          />
        </View>
      )}
      <Text role='heading' numberOfLines={1} style={styles.title} testID={testID && `${testID}.title`}>
        {title}
      </Text>
      {action && onPress ? (
        <View style={styles.action}>
          <NavigationButton
            {...button}
            text={action}
            onPress={onPress}
            disabled={!enabled}
            color={theme.buttonBg}
            testID={testID && `${testID}.button`}
          />
        </View>
      ) : null}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {
    width: '100%',
    height: TABLET_HEADER_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.centerChannelBg,
    borderBottomWidth: 1,
    borderBottomColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  title: {...typography('Body', 300, 'SemiBold'), color: theme.centerChannelColor},
  close: {position: 'absolute', left: 20},
  action: {position: 'absolute', right: 20},
}));
