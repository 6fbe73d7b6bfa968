// Not built yet.
export function isAgentPost(_post: {type: string}): boolean {
  return false;
}

// Not built yet.
export const streamingStore = {removePost(_serverUrl: string, _postId: string): void {}};
