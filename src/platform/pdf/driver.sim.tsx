/*
 * Draws an empty view and reports every source as damaged.
 */
import {useEffect, useEffectEvent} from 'react';
import {View} from 'react-native';

import type {PdfDriver, SecurePdfViewProps} from '.';

export const driver: PdfDriver = {SecurePdfView};

function SecurePdfView({source, style, onLoadError}: SecurePdfViewProps) {
  const fail = useEffectEvent(() => onLoadError({fault: 'damaged', message: 'There is no PDF reader here.'}));
  // Reports once per source, not again when the parent passes another `onLoadError`.
  useEffect(() => fail(), [source]);
  return <View style={style} />;
}
