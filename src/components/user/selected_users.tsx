import {useEffect} from 'react';
import {ScrollView, View} from 'react-native';
import Animated, {useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated';

import {Button} from '@/components/button';
import {CHIP_HEIGHT} from '@/components/chips/base_chip';
import {UserChip} from '@/components/chips/user_chip';
import {Toast} from '@/components/snack_bar/toast';
import type {IconName} from '@/components/vimbra_icon';
import {aroundText} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {useKeyboardUi} from '@/platform/keyboard';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

type ToastProps = {setShowToast?: (isShown: boolean) => void; toastIcon?: IconName; toastMessage?: string};

type Props = ToastProps & {
  selectedIds: ReadonlySet<string>;
  onRemove: (userId: string) => void;
  onPress: () => void;
  buttonIcon: IconName;
  buttonText: string;
  /** The button is disabled if more people than this are selected. */
  maxUsers?: number;
  showToast?: boolean;
  testID: string;
};

const CHIP_GAP = 8;
/** Two rows and a third of the next one, which shows that there is more to scroll to. */
const CHIPS_MAX_HEIGHT = 2 * (CHIP_HEIGHT + CHIP_GAP) + CHIP_HEIGHT / 3;
const MOVE_MS = 250;
const TOAST_MS = 4000;

/** The panel under a list of people: who has been picked, and the button that acts on them. */
export function SelectedUsers({
  selectedIds,
  onRemove,
  onPress,
  buttonIcon,
  buttonText,
  maxUsers,
  showToast,
  testID,
  ...toast
}: Props) {
  const styles = getStyles(useTheme());
  const {height: keyboardHeight} = useKeyboardUi();
  const [openHeight = 0, measure] = useMeasuredSize('height');
  const isOpen = selectedIds.size > 0;
  const aboveKeyboard = useAnimatedStyle(() => ({marginBottom: keyboardHeight.get()}));
  const growing = useAnimatedStyle(() => ({height: withTiming(isOpen ? openHeight : 0, {duration: MOVE_MS})}));
  return (
    <Animated.View style={aboveKeyboard}>
      {showToast && <PassingToast {...toast} />}
      <Animated.View style={[styles.panel, isOpen && styles.open, growing]}>
        {isOpen && (
          <View style={styles.content} onLayout={measure}>
            <ScrollView style={styles.scroll} contentContainerStyle={styles.chips} keyboardShouldPersistTaps='always'>
              {[...selectedIds].map((id) => (
                <SelectedUserChip key={id} userId={id} onRemove={onRemove} testID={`${testID}.${id}`} />
              ))}
            </ScrollView>
            <Button
              size='lg'
              iconName={buttonIcon}
              text={buttonText}
              disabled={selectedIds.size > (maxUsers || Infinity)}
              onPress={() => onPress()}
              testID={`${testID}.start.button`}
            />
          </View>
        )}
      </Animated.View>
    </Animated.View>
  );
}

function SelectedUserChip({userId, onRemove, testID}: Pick<Props, 'onRemove' | 'testID'> & {userId: string}) {
  const {database} = useServer();
  const user = useObserved(() => observeUser(database, userId), [database, userId]);
  return user && <UserChip user={user} action={{icon: 'remove', onPress: onRemove}} showAnimation testID={testID} />;
}

function PassingToast({setShowToast, toastIcon, toastMessage}: ToastProps) {
  const styles = getStyles(useTheme());
  const opacity = useSharedValue(0);
  const fading = useAnimatedStyle(() => ({opacity: opacity.get()}));

  useEffect(() => {
    opacity.set(withTiming(1, {duration: MOVE_MS}));
    const timer = setTimeout(() => setShowToast?.(false), TOAST_MS);
    return () => clearTimeout(timer);
  }, [opacity, setShowToast]);

  return (
    <Toast
      animatedStyle={[styles.toastPlace, fading]}
      style={styles.toast}
      iconName={toastIcon}
      message={toastMessage}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  panel: {overflow: 'hidden', borderTopLeftRadius: 12, borderTopRightRadius: 12},
  open: {
    borderWidth: 1,
    borderBottomWidth: 0,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
    boxShadow: '0 -4px 16px rgba(0,0,0,0.08)',
  },
  content: {position: 'absolute', width: '100%', gap: 12, padding: 20},
  scroll: {maxHeight: aroundText(CHIPS_MAX_HEIGHT)},
  chips: {flexDirection: 'row', flexWrap: 'wrap', gap: CHIP_GAP},
  toastPlace: {position: 'absolute', bottom: '100%', marginBottom: 24},
  toast: {backgroundColor: theme.errorTextColor},
}));
