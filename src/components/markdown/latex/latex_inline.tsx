import {useWindowDimensions} from 'react-native';

import {MathView} from './math_view';

const MAX_HEIGHT = 120;

export function LatexInline({content, baseFontSize}: {content: string; baseFontSize?: number}) {
  const maxWidth = 0.75 * useWindowDimensions().width;
  return (
    <MathView
      latexCode={content}
      fontSize={baseFontSize}
      displayMode={false}
      maxWidth={maxWidth}
      maxHeight={MAX_HEIGHT}
    />
  );
}
