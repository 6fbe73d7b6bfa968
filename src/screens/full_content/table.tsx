import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {Screens} from '@/constants/screens';
import {useCallbackScreen} from '@/managers/navigation/callbacks';

import {CannotDisplay, FullContentPage, ScrollBothWays} from './page';

export function Table() {
  const intl = useIntl();
  const renderTable = useCallbackScreen(Screens.TABLE);
  return (
    <FullContentPage testID='table.screen'>
      {renderTable ? (
        <ScrollBothWays testID='table.scroll_view'>
          <View style={styles.table}>{renderTable()}</View>
        </ScrollBothWays>
      ) : (
        <CannotDisplay
          text={intl.formatMessage({id: 'table.cannot_display_table', defaultMessage: 'Cannot display table'})}
        />
      )}
    </FullContentPage>
  );
}

const styles = StyleSheet.create({table: {padding: 5}});
