import {Alert, ToastAndroid} from 'react-native';

import type {AlertsDriver} from '.';

export const driver: AlertsDriver = {
  showAlert({title, message, buttons, cancelable}, onClosed) {
    const nativeButtons = buttons.map((button) => ({text: button.text, onPress: () => onClosed(button)}));
    Alert.alert(title, message, nativeButtons, {cancelable, onDismiss: () => onClosed()});
  },
  closeAlert() {},
  showToast: (text) => ToastAndroid.show(text, ToastAndroid.SHORT),
  Host: () => null,
};
