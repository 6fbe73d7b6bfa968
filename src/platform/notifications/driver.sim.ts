import {appState} from '@/platform/app_state';
import type {Permission} from '@/platform/permissions';
import {sessionValue} from '@/platform/session_value';
import {startTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';

import {isInScope, isOfOtherServer, nextNoticeId, signals, subscriptions} from './common';
import type {
  BackgroundResult,
  LocalNotice,
  NoticeLook,
  Notifications,
  NoticeScope,
  Presentation,
  RawNotification,
} from './index';

const initialNotice = sessionValue<RawNotification>('initial notification');
const scheduled = new Map<number, Timer>();

const newDevice = () => ({
  permission: 'granted' as Permission,

  /** The token that `register` gives, or its failure. */
  registration: 'simulated-device-token' as string | Error,
  isRegistered: false,
  posted: [] as (LocalNotice & {id: number})[],
  cancelled: [] as number[],
  removed: [] as NoticeScope[],
  looks: [] as NoticeLook[],

  /** What stands in the device's list of notices. */
  delivered: [] as RawNotification[],

  /** How the app has answered each received notice. */
  answers: [] as (BackgroundResult | Presentation)[],
});

export const driver: Notifications = {
  ...subscriptions,
  receivesPush: true,
  register() {
    queueMicrotask(() => {
      const {registration} = control;
      control.isRegistered = typeof registration === 'string';
      if (typeof registration === 'string') {
        signals.registered.emit({deviceToken: registration});
      } else {
        signals.registrationFailed.emit(registration);
      }
    });
  },
  isRegistered: async () => control.isRegistered,
  checkPermission: async () => control.permission,
  async requestPermissions() {
    if (control.permission !== 'granted') {
      signals.registrationDenied.emit();
    }
    return control.permission === 'granted';
  },
  getInitialNotification: async () => initialNotice.get(),
  post(notice) {
    const id = nextNoticeId();
    const {fireDate = 0, ...content} = notice;
    const fire = () =>
      control.receive(
        {identifier: String(id), ...content},
        appState.current() === 'active' ? 'foreground' : 'background',
      );
    scheduled.set(id, startTimer(Math.max(fireDate - Date.now(), 0), fire));
    control.posted.push({...notice, id});
    return id;
  },
  cancel(id) {
    scheduled.get(id)?.cancel();
    control.delivered = control.delivered.filter(({identifier}) => identifier !== String(id));
    control.cancelled.push(id);
  },
  async describe(looks) {
    control.looks = looks;
    control.delivered = control.delivered.filter((notice) => !isOfOtherServer(notice, looks));
  },
  removeDelivered(scope, isGone) {
    control.removed.push(scope);
    const inScope = control.delivered.filter((notice) => isInScope(notice, scope));
    const remove = (gone: RawNotification[]) => {
      control.delivered = control.delivered.filter((notice) => !gone.includes(notice));
    };
    if (isGone) {
      inScope.forEach(async (notice) => (await isGone(notice)) && remove([notice]));
    } else {
      remove(inScope);
    }
  },
};

export const control = {
  ...newDevice(),
  setInitial: initialNotice.set,
  receive(notice: RawNotification, where: 'foreground' | 'background') {
    const done = (answer: BackgroundResult | Presentation) => control.answers.push(answer);
    if (where === 'foreground') {
      signals.receivedForeground.emit(notice, done);
    } else {
      control.delivered.push(notice);
      signals.receivedBackground.emit(notice, done);
    }
  },
  tap(notice: RawNotification) {
    control.delivered = control.delivered.filter(({identifier}) => identifier !== notice.identifier);
    signals.opened.emit(notice, () => {});
  },
  reply: (notice: RawNotification, text: string) =>
    new Promise<void>((done) => signals.replied.emit(notice, text, done)),
  reset() {
    scheduled.forEach((timer) => timer.cancel());
    scheduled.clear();
    initialNotice.set(undefined);
    Object.assign(control, newDevice());
  },
};
