import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {ErrorBoundary} from '@/components/states/error_boundary';
import {useTheme} from '@/theme/provider';

import {MathView} from './math_view';

type Props = {lines: string[]; fontSize?: number; maxLineHeight?: number};

/** Formulas one below the other. */
export function LatexLines({lines, fontSize, maxLineHeight}: Props) {
  const error = useIntl().formatMessage({id: 'markdown.latex.error', defaultMessage: 'Latex render error'});
  return (
    <View style={styles.lines}>
      <ErrorBoundary error={error} theme={useTheme()}>
        {lines.map((line, index) => (
          <MathView key={index} latexCode={line} fontSize={fontSize} maxHeight={maxLineHeight} />
        ))}
      </ErrorBoundary>
    </View>
  );
}

const styles = StyleSheet.create({lines: {padding: 10, gap: 10}});
