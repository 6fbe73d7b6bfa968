import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {THEMES, type ThemeKey} from '@/constants/themes';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {CustomThemeProvider} from '@/theme/provider';

import {Choice} from './choice';
import {QxBlocksComponentLibrary} from './qx_blocks';
import {ButtonComponentLibrary} from './showcases/button';
import {ChipComponentLibrary} from './showcases/chip';
import {OptionItemComponentLibrary} from './showcases/option_item';
import {SectionNoticeComponentLibrary} from './showcases/section_notice';
import {TagComponentLibrary} from './showcases/tag';

const SHOWCASES = {
  'QX blocks': QxBlocksComponentLibrary,
  Button: ButtonComponentLibrary,
  Chip: ChipComponentLibrary,
  OptionItem: OptionItemComponentLibrary,
  Tag: TagComponentLibrary,
  SectionNotice: SectionNoticeComponentLibrary,
};

const BACKGROUNDS = {center: 'Center channel', sidebar: 'Sidebar background'};

/** For developers: the shared components under any theme, with an editor for each of their props. */
export function ComponentLibrary() {
  const [name, setName] = useState<keyof typeof SHOWCASES>('QX blocks');
  const [themeKey, setThemeKey] = useState<ThemeKey>('vesk');
  const [background, setBackground] = useState<keyof typeof BACKGROUNDS>('center');
  const {bottom} = useSafeAreaInsets();

  const Showcase = SHOWCASES[name];
  const theme = THEMES[themeKey];
  return (
    <KeyboardAwareScrollView
      keyboardShouldPersistTaps='always'
      keyboardDismissMode='none'
      contentContainerStyle={styles.content}
      style={{marginBottom: bottom}}
    >
      <Choice label='Component' values={keysOf(SHOWCASES)} value={name} onChange={setName} />
      <Choice label='Theme' values={keysOf(THEMES)} value={themeKey} onChange={setThemeKey} />
      <Choice
        label='Background'
        values={keysOf(BACKGROUNDS)}
        texts={BACKGROUNDS}
        value={background}
        onChange={setBackground}
      />
      <View
        style={[styles.panel, {backgroundColor: background === 'center' ? theme.centerChannelBg : theme.sidebarBg}]}
      >
        <CustomThemeProvider theme={theme}>
          <Showcase />
        </CustomThemeProvider>
      </View>
    </KeyboardAwareScrollView>
  );
}

function keysOf<Key extends string>(record: Record<Key, unknown>) {
  return Object.keys(record).filter((key): key is Key => key in record);
}

const styles = StyleSheet.create({content: {flexGrow: 1, gap: 16, padding: 20}, panel: {flexGrow: 1}});
