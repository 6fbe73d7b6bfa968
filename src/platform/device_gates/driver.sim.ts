import {sessionValue} from '@/platform/session_value';
import {createSignal} from '@/platform/signal';

import {blurStrength} from './blur_cover';
import type {AuthenticateOptions, DeviceGatesDriver, ManagedConfig} from './index';
import {AuthenticationError, AuthenticationOutcome} from './outcome';

type PromptAnswer = 'Passed' | `${AuthenticationOutcome}`;

const changes = createSignal<[ManagedConfig]>('managed configuration');
const managedConfig = sessionValue<ManagedConfig>('managed configuration');
const secured = sessionValue<boolean>('secured');
const rooted = sessionValue<boolean>('rooted');
const promptAnswers = sessionValue<PromptAnswer[]>('prompt answers');

export const driver: DeviceGatesDriver = {
  getManagedConfig: managedConfig.get,
  addManagedConfigListener: changes.on,
  enableBlurScreen(on) {
    control.isCaptureBlocked = on;
  },
  isSecured: async () => secured.get() ?? true,
  async authenticate(options) {
    const [answer = 'Passed', ...later] = promptAnswers.get() ?? [];
    promptAnswers.set(later);
    control.prompts.push(options);
    if (answer !== 'Passed') {
      throw new AuthenticationError(AuthenticationOutcome[answer]);
    }
  },
  openSecuritySettings() {
    control.settingsOpenings += 1;
  },
  isRooted: async () => rooted.get() ?? false,
};

export const control = {
  prompts: [] as AuthenticateOptions[],
  isCaptureBlocked: false,
  settingsOpenings: 0,
  blur: blurStrength.get,
  setManagedConfig(config: ManagedConfig) {
    managedConfig.set(config);
    changes.emit(config);
  },
  setSecured: secured.set,
  setRooted: rooted.set,

  /** The user passes all prompts that come after these. */
  answerNextPrompts: (...answers: PromptAnswer[]) => promptAnswers.set(answers),
  reset() {
    [managedConfig, secured, rooted, promptAnswers].forEach((value) => value.set(undefined));
    blurStrength.set(0);
    Object.assign(control, {prompts: [], isCaptureBlocked: false, settingsOpenings: 0});
  },
};
