import {type BottomSheetFooterProps, useBottomSheet, useBottomSheetScrollableCreator} from '@gorhom/bottom-sheet';
import {createContext, use, useRef, useState} from 'react';
import {useIntl} from 'react-intl';
import {Dimensions, StyleSheet, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {BottomSheet, type BottomSheetRef} from '@/components/bottom_sheet/bottom_sheet';
import {SheetFoot} from '@/components/bottom_sheet/foot';
import {CATEGORY_BAR_HEIGHT, EmojiCategoryBar} from '@/components/emoji_picker/category_bar';
import type {OnEmojiPress} from '@/components/emoji_picker/cells';
import {PickerHeader} from '@/components/emoji_picker/header';
import {EmojiSectionList} from '@/components/emoji_picker/section_list';
import {type PickerState, usePicker} from '@/components/emoji_picker/use_picker';
import {Screens} from '@/constants/screens';
import {aroundText} from '@/constants/view';
import {getCallback, removeCallback} from '@/managers/navigation/callbacks';
import type {DefaultImage} from '@/managers/navigation/screen_props';
import {keyboard, useKeyboardHeight} from '@/platform/keyboard';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

import {SearchResults} from './search_results';

/** In a window lower than this, a sheet over half of it has no room for any emoji. */
const LOW_WINDOW = aroundText(400);

/** Passes the picker's state to the footer, because the sheet draws that without our props. */
const FooterPicker = createContext<PickerState | undefined>(undefined);

/** Asks for one emoji, and passes it to the callback that `openEmojiPicker` has set. */
export function EmojiPickerScreen(defaultImage: DefaultImage) {
  const intl = useIntl();
  const picker = usePicker(defaultImage);
  const sheet = useRef<BottomSheetRef>(null);
  const [opensHigh] = useState(() => Dimensions.get('window').height < LOW_WINDOW);

  function pick(name: string) {
    const onPick = getCallback(Screens.EMOJI_PICKER);
    removeCallback();
    onPick?.(name);
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
    sheet.current?.close();
  }

  return (
    <FooterPicker value={picker}>
      <BottomSheet
        ref={sheet}
        screen={Screens.EMOJI_PICKER}
        initialSnapIndex={opensHigh ? 2 : 1}
        name={intl.formatMessage({id: 'emoji_picker.open', defaultMessage: 'Add emoji'})}
        renderContent={() => <Picker picker={picker} onEmojiPress={pick} />}
        footerComponent={PickerFooter}
        contentStyle={styles.content}
        testID='emoji_picker'
      />
    </FooterPicker>
  );
}

function Picker(props: {picker: PickerState; onEmojiPress: OnEmojiPress}) {
  const theme = useTheme();
  const {expand} = useBottomSheet();
  const scrollable = useBottomSheetScrollableCreator();
  const {bottom} = useSafeAreaInsets();
  const keyboardHeight = useKeyboardHeight();
  const footerHeight = props.picker.term ? 0 : CATEGORY_BAR_HEIGHT;
  return (
    <>
      <PickerHeader
        {...props}
        onSearchFocusChange={(isFocused) => isFocused && expand()}
        style={[styles.header, {backgroundColor: theme.centerChannelBg}]}
      />
      <View style={[styles.body, {marginBottom: (keyboardHeight || bottom) + footerHeight}]}>
        {props.picker.term ? (
          <SearchResults {...props} />
        ) : (
          <EmojiSectionList {...props} renderScrollComponent={scrollable} />
        )}
      </View>
    </>
  );
}

function PickerFooter(props: BottomSheetFooterProps) {
  const picker = use(FooterPicker);
  const select = useWhenExtended((key: string) => picker?.jumpTo(key));
  const keyboardHeight = useKeyboardHeight();
  const {bottom} = useSafeAreaInsets();
  const ground = {paddingBottom: keyboardHeight || bottom, backgroundColor: useTheme().centerChannelBg};
  if (!picker || picker.term) {
    return null;
  }
  return (
    <SheetFoot {...props}>
      <View style={ground}>
        <EmojiCategoryBar sections={picker.sections} currentKey={picker.currentKey} onSelect={select} />
      </View>
    </SheetFoot>
  );
}

const TOP_SNAP_INDEX = 2;
const CHECK_EVERY_MS = 30;
const MOST_CHECKS = 130;

/** Expands the sheet before it calls `run`. Until the sheet has its full height, its list stays at the top. */
function useWhenExtended(run: (key: string) => void) {
  const {animatedIndex, expand} = useBottomSheet();
  const timer = useLatestTimer();

  function waitForSheetExtended(key: string, checksLeft: number) {
    if (animatedIndex.get() >= TOP_SNAP_INDEX) {
      run(key);
    } else if (checksLeft > 0) {
      timer.start(CHECK_EVERY_MS, () => waitForSheetExtended(key, checksLeft - 1));
    }
  }

  return (key: string) => {
    expand();
    waitForSheetExtended(key, MOST_CHECKS);
  };
}

const styles = StyleSheet.create({
  // The height counts only in a sheet that is as high as its content.
  content: {flex: 1, height: 480, paddingTop: 14},
  // The header overlaps the list: a sheet may stand between two pixels, and rows would show above the pinned title.
  header: {zIndex: 1, paddingBottom: 7, marginBottom: -2},
  body: {flex: 1},
});
