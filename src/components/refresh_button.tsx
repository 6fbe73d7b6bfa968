import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {needsRefreshButton} from '@/platform/lists';
import {useTheme} from '@/theme/provider';

import {Button} from './button';

type Props = {onRefresh: () => void; refreshing?: boolean};

/** Stands in for pulling a list down where that cannot be done. Elsewhere it draws nothing. */
export function RefreshButton({onRefresh, refreshing}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  if (!needsRefreshButton) {
    return null;
  }
  return (
    <Button
      theme={theme}
      size='xs'
      emphasis='link'
      text={intl.formatMessage({id: 'generic.refresh', defaultMessage: 'Refresh'})}
      iconName={refreshing ? undefined : 'refresh'}
      showLoader={refreshing}
      onPress={() => !refreshing && onRefresh()}
      buttonContainerStyle={styles.button}
      testID='refresh.button'
    />
  );
}

const styles = StyleSheet.create({button: {alignSelf: 'center', marginVertical: 4}});
