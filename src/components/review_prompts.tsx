// Not built yet.
export function ReviewAppContainer() {
  return null;
}

// Not built yet.
export function ShareFeedbackContainer() {
  return null;
}
