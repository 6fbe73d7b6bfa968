import {StyleSheet, View} from 'react-native';

import {tryToCopy} from '@/components/bottom_sheet/copy';
import {Button} from '@/components/button';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {showSnackBar} from '@/managers/snack_bar';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

type Props = {label: string; info: string};

export function CopyInfoButton({label, info}: Props) {
  const copy = usePreventDoubleTap(async () => {
    if (await tryToCopy(info)) {
      showSnackBar({barType: SNACK_BAR_TYPE.INFO_COPIED});
    }
  });
  return (
    <View style={styles.line}>
      <Button emphasis='tertiary' iconName='content-copy' text={label} onPress={copy} />
    </View>
  );
}

const styles = StyleSheet.create({line: {flexDirection: 'row', marginTop: 10}});
