import {useIntl} from 'react-intl';
import {ScrollView, StyleSheet} from 'react-native';

import {BlockRenderer} from '@/components/qx_blocks/block_renderer';
import type {FullBlocks} from '@/components/qx_blocks/views/layout';
import {Screens} from '@/constants/screens';
import {useCallbackScreen} from '@/managers/navigation/callbacks';

import {CannotDisplay, FullContentPage} from './page';

export function QxBlocksContent() {
  const intl = useIntl();
  const content = useCallbackScreen<FullBlocks>(Screens.QX_BLOCKS_CONTENT);
  return (
    <FullContentPage testID='qx_blocks_content.screen'>
      {content ? (
        <ScrollView contentContainerStyle={styles.content} testID='qx_blocks_content.scroll_view'>
          <BlockRenderer {...content} />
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
