import type {ReactNode} from 'react';
import {Text, View} from 'react-native';

import {AddMembersBox, FavoriteBox, InfoBox, SetHeaderBox} from '@/components/channel_actions/boxes';
import {OPTIONS_HEIGHT} from '@/components/menu/option_box';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type TitleProps = {text: string; isSmall?: boolean; children?: ReactNode};

export function IntroTitle({text, isSmall, children}: TitleProps) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.titleRow}>
      <Text
        role='heading'
        style={[styles.title, isSmall && styles.smallTitle]}
        testID='channel_post_list.intro.display_name'
      >
        {text}
      </Text>
      {children}
    </View>
  );
}

export function IntroText({children}: {children: ReactNode}) {
  return <Text style={getStyles(useTheme()).text}>{children}</Text>;
}

type OptionsProps = {channelId: string; canAddMembers?: boolean; header?: boolean; favorite?: boolean};

const OPTION_HEIGHT = Math.max(70, OPTIONS_HEIGHT);
const OPTIONS_ID = 'channel_post_list.intro_options';

export function IntroOptions({channelId, canAddMembers, header, favorite}: OptionsProps) {
  const styles = getStyles(useTheme());
  const box = {channelId, containerStyle: styles.option};
  return (
    <View style={styles.options}>
      {canAddMembers && <AddMembersBox {...box} testID={`${OPTIONS_ID}.add_members.action`} />}
      {header && <SetHeaderBox {...box} testID={`${OPTIONS_ID}.set_header.action`} />}
      {favorite && <FavoriteBox {...box} testID={OPTIONS_ID} />}
      <InfoBox {...box} testID={`${OPTIONS_ID}.channel_info.action`} />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  titleRow: {flexDirection: 'row', alignItems: 'center', gap: 8, maxWidth: '100%', marginTop: 12},
  title: {
    ...typography('Heading', 700),
    flexShrink: 1,
    minWidth: 0,
    textAlign: 'center',
    color: theme.centerChannelColor,
  },
  smallTitle: typography('Heading', 600),
  text: {
    ...typography('Body', 200),
    maxWidth: '100%',
    marginTop: 12,
    textAlign: 'center',
    color: theme.centerChannelColor,
  },
  options: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 8,
    marginTop: 28,
    marginBottom: 8,
  },
  option: {maxWidth: 112, height: OPTION_HEIGHT, maxHeight: OPTION_HEIGHT},
}));
