type Options = {
  title: string;
  message: string;
  buttonPositive: string;
  buttonNegative?: string;
  buttonNeutral?: string;
};
type Answer = (action: string, button?: number) => void;

const ACTIONS = {buttonClicked: 'buttonClicked', dismissed: 'dismissed'};
const BUTTONS = {buttonPositive: -1, buttonNegative: -2, buttonNeutral: -3};

/**
 * As DialogModule.kt. Only one alert is open, and a new one takes its place. One that comes behind another app is
 * forgotten, and scripts never hear of it again.
 */
export function createAlerts(isInFront: () => boolean) {
  const open: (Options & {answer: Answer})[] = [];
  const close = (...answer: Parameters<Answer>) => open.pop()?.answer(...answer);
  return {
    open,
    press: (text: string) => {
      const button = Object.entries(BUTTONS).find(([key]) => open.at(0)?.[key as keyof typeof BUTTONS] === text);
      if (!button) {
        throw new Error(`No alert with the button "${text}" is open.`);
      }
      close(ACTIONS.buttonClicked, button[1]);
    },
    module: {
      getConstants: () => ({...ACTIONS, ...BUTTONS}),
      showAlert(options: Options, _fail: unknown, answer: Answer) {
        if (isInFront()) {
          close(ACTIONS.dismissed);
          open.push({...options, answer});
        }
      },
    },
  };
}
