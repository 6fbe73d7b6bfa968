import type {ReactNode} from 'react';
import {View} from 'react-native';

import {SheetTitle} from './title';

type Props = {title?: string; children: ReactNode; testID?: string};

/** The usual body of a sheet: a title above the content. */
export function BottomSheetContent({title, children, testID}: Props) {
  return (
    <View testID={testID && `${testID}.screen`}>
      {title ? <SheetTitle testID={testID && `${testID}.title`}>{title}</SheetTitle> : null}
      {children}
    </View>
  );
}
