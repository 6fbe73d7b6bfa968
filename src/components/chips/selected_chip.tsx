import {BaseChip} from './base_chip';

type Props = {id: string; text: string; onRemove: (id: string) => void; testID?: string};

/** Something that the user has entered or chosen, and can take back. */
export function SelectedChip({id, text, onRemove, testID}: Props) {
  return <BaseChip label={text} action={{icon: 'remove', onPress: () => onRemove(id)}} showAnimation testID={testID} />;
}
