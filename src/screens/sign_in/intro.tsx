import type {ReactNode} from 'react';
import {type MessageDescriptor, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {
  /** A picture, a mark or a greeting. */
  above?: ReactNode;
  title: MessageDescriptor;
  description: MessageDescriptor;
  /** A line of its own under the description. */
  detail?: string;
  isCentred?: boolean;
  titleTestID?: string;
  descriptionTestID?: string;
};

/** What a sign-in screen is about: its large heading and a sentence. */
export function Intro({above, title, description, detail, isCentred, titleTestID, descriptionTestID}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const alignment = isCentred && styles.centredText;
  return (
    <View style={[styles.intro, isCentred && styles.centred]}>
      {above && <View style={styles.above}>{above}</View>}
      <Text role='heading' style={[styles.title, alignment]} testID={titleTestID}>
        {intl.formatMessage(title)}
      </Text>
      <Text style={[styles.description, alignment]} testID={descriptionTestID}>
        {intl.formatMessage(description)}
      </Text>
      {Boolean(detail) && <Text style={[styles.detail, alignment]}>{detail}</Text>}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  intro: {gap: 12},
  centred: {alignItems: 'center'},
  centredText: {textAlign: 'center'},
  above: {marginBottom: 8},
  title: {...typography('Heading', 1000), letterSpacing: -1, color: theme.centerChannelColor},
  description: {...typography('Body', 200), color: dimmedColor(theme)},
  detail: {...typography('Body', 200, 'SemiBold'), color: theme.centerChannelColor},
}));
