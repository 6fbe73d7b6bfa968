import {useLayoutEffect} from 'react';
import {useIntl} from 'react-intl';
import {ScrollView, StyleSheet} from 'react-native';

import {NavigationButton} from '@/components/header/navigation_button';
import {Highlighter} from '@/components/markdown/code/highlighter';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {showSnackBar} from '@/managers/snack_bar';
import {setClipboardText} from '@/platform/clipboard';
import {SCROLLING_BOTH_WAYS} from '@/platform/clipping';
import {useOwnRoute} from '@/platform/router';
import {useIsCopyProtected} from '@/utils/copy_protection';
import {startDetached} from '@/utils/detached';

import {FullContentPage} from './page';

export function CodeScreen({code = '', language = ''}: {code?: string; language?: string}) {
  const route = useOwnRoute();
  useLayoutEffect(() => route.setOptions({headerRight: () => <CopyButton code={code} />}), [route, code]);
  return (
    <FullContentPage testID='code.screen'>
      <ScrollView style={SCROLLING_BOTH_WAYS.outer} contentContainerStyle={styles.content}>
        <Highlighter code={code} language={language} selectable={!useIsCopyProtected()} scrollEnabled />
      </ScrollView>
    </FullContentPage>
  );
}

function CopyButton({code}: {code: string}) {
  const isProtected = useIsCopyProtected();
  return (
    <NavigationButton
      iconName='content-copy'
      iconSize={24}
      accessibilityLabel={useIntl().formatMessage({id: 'mobile.markdown.code.copy_code', defaultMessage: 'Copy Code'})}
      disabled={isProtected || !code}
      onPress={() => startDetached(copy(code), 'Copying code')}
      testID='copy-code'
    />
  );
}

async function copy(code: string) {
  await setClipboardText(code);
  showSnackBar({barType: SNACK_BAR_TYPE.CODE_COPIED});
}

const styles = StyleSheet.create({content: {flexGrow: 1}});
