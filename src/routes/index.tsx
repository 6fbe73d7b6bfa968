/** The address of every start. `useAppStart` leaves it before anything is drawn. */
export default function RootIndex() {
  return null;
}
