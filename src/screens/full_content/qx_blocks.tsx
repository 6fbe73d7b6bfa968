import {useIntl} from 'react-intl';
import {ScrollView, StyleSheet} from 'react-native';

import {Screens} from '@/constants/screens';
import {useCallbackScreen} from '@/managers/navigation/callbacks';

import {CannotDisplay, FullContentPage} from './page';

export function QxBlocksContent() {
  const intl = useIntl();
  const renderBlocks = useCallbackScreen(Screens.QX_BLOCKS_CONTENT);
  return (
    <FullContentPage testID='qx_blocks_content.screen'>
      {renderBlocks ? (
        <ScrollView contentContainerStyle={styles.content} testID='qx_blocks_content.scroll_view'>
          {renderBlocks()}
        </ScrollView>
      ) : (
        <CannotDisplay
          text={intl.formatMessage({id: 'qx_blocks_content.cannot_display', defaultMessage: 'Cannot display content'})}
        />
      )}
    </FullContentPage>
  );
}

const styles = StyleSheet.create({content: {padding: 12}});
