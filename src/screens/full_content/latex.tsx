import {LatexLines} from '@/components/markdown/latex/latex_lines';
import {splitLatexCodeInLines} from '@/components/markdown/latex/lines';

import {FullContentPage, ScrollBothWays} from './page';

export function Latex({content = ''}: {content?: string}) {
  return (
    <FullContentPage testID='latex.screen'>
      <ScrollBothWays testID='latex.scroll_view'>
        <LatexLines lines={splitLatexCodeInLines(content)} />
      </ScrollBothWays>
    </FullContentPage>
  );
}
