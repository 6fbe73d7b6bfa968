// Not built yet.
export function useRewrite(): {isProcessing: boolean} {
  return {isProcessing: false};
}

// Not built yet.
export function RewritingIndicator() {
  return null;
}
