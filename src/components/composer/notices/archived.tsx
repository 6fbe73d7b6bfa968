import type {ScreenName} from '@/constants/screens';

// Not built yet.
export function Archived(_props: {deactivated: boolean; location: ScreenName; testID: string}) {
  return null;
}
