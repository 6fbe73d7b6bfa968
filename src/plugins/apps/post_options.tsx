import type {PostModel} from '@/database/models/post';
import type {AppBinding} from '@/types/app';

// Not built yet.
export function usePostMenuBindings(): AppBinding[] {
  return [];
}

// Not built yet.
export function AppBindingsPostOptions(_props: {post: PostModel; bindings: AppBinding[]}) {
  return null;
}
