import {Text, View} from 'react-native';
import {SvgXml} from 'react-native-svg';

import {loweredBy} from '@/platform/lowered';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {untilItSucceeds} from '@/utils/promises';

import {slowWork} from '../slow_work';

type Props = {
  latexCode: string;
  fontSize?: number;
  /** On a line of its own, rather than within a text. */
  displayMode?: boolean;
  /** A larger formula is scaled down. The defaults are what a phone can still hold as one picture. */
  maxWidth?: number;
  maxHeight?: number;
};

/** The height of an "x" in our text, against its font size. */
const X_HEIGHT = 0.52;

const useFormula = slowWork(async (latex: string, display: boolean) =>
  (await untilItSucceeds(() => import('./typeset'))).typeset(latex, display),
);

export function MathView({latexCode, fontSize = 14, displayMode = true, maxWidth = 2400, maxHeight = 800}: Props) {
  const theme = useTheme();
  const formula = useFormula(latexCode, displayMode);
  if (!formula) {
    return <View style={{width: fontSize, height: fontSize}} />;
  }
  if ('error' in formula) {
    return <Text style={{...typography(), color: theme.errorTextColor}}>{`Render error: ${formula.error}`}</Text>;
  }
  if (formula.width <= 0 || formula.height <= 0) {
    return null;
  }

  const scale = Math.min(fontSize * X_HEIGHT, maxWidth / formula.width, maxHeight / formula.height);
  const size = {width: formula.width * scale, height: formula.height * scale};
  const onBaseline = !displayMode && loweredBy(Math.min(formula.depth * scale, fontSize / 2));
  return (
    <View accessible role='img' accessibilityLabel={latexCode} style={[size, onBaseline]}>
      <SvgXml xml={formula.svg} color={theme.centerChannelColor} {...size} />
    </View>
  );
}
