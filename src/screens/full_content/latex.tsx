import {LatexLines} from '@/components/markdown/latex/latex_lines';
import {splitLatexCodeInLines} from '@/components/markdown/latex/lines';
import {Screens} from '@/constants/screens';
import {useAndroidHardwareBackHandler} from '@/managers/navigation/back';
import {navigateBack} from '@/managers/navigation/navigate';

import {FullContentPage, ScrollBothWays} from './page';

export function Latex({content = ''}: {content?: string}) {
  useAndroidHardwareBackHandler(Screens.LATEX, navigateBack);
  return (
    <FullContentPage testID='latex.screen'>
      <ScrollBothWays testID='latex.scroll_view'>
        <LatexLines lines={splitLatexCodeInLines(content)} />
      </ScrollBothWays>
    </FullContentPage>
  );
}
