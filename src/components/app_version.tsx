import type {StyleProp, TextStyle} from 'react-native';

import {appInfo} from '@/platform/runtime';
import {typography} from '@/theme/typography';

import {FormattedText} from './formatted_text';

export function AppVersion({textStyle}: {textStyle?: StyleProp<TextStyle>}) {
  return (
    <FormattedText
      id='mobile.about.appVersion'
      defaultMessage='App Version: {version} (Build {number})'
      values={{version: appInfo.version, number: appInfo.build}}
      style={[typography('Body', 75), textStyle]}
    />
  );
}
