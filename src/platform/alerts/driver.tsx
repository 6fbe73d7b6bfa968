import {Alert, ToastAndroid} from 'react-native';

import type {AlertButton, AlertsDriver} from '.';
import {appState} from '../app_state';

export const driver: AlertsDriver = {
  /**
   * Shows an alert, and opens it anew at each return to the app, in place of the one that may have stayed. React Native
   * drops one that opens behind another app, and never tells so: all later ones would wait for it.
   */
  showAlert({title, message, buttons, cancelable}, onClosed) {
    let newest: object;
    const returns = appState.onChange((state) => state === 'active' && open());
    function open() {
      const own = (newest = {});
      const close = (pressed?: AlertButton) => {
        if (own === newest) {
          returns.remove();
          onClosed(pressed);
        }
      };
      const nativeButtons = buttons.map((button) => ({text: button.text, onPress: () => close(button)}));
      Alert.alert(title, message, nativeButtons, {cancelable, onDismiss: () => close()});
    }
    open();
  },
  closeAlert() {},
  showToast: (text) => ToastAndroid.show(text, ToastAndroid.SHORT),
  Host: () => null,
};
