import { TextField, type TextFieldProps } from '../ui/TextField';
import { digitsOf } from '../ui/typed';

export const SHORTEST_PIN = 4;
const LONGEST_PIN = 20;

type Props = Omit<TextFieldProps, 'kind'> & { masked?: boolean; longest?: number };

/** Takes digits and nothing else. */
export function PinField({ masked, longest = LONGEST_PIN, onChange, input, ...props }: Props) {
  return (
    <TextField
      hideLabel
      placeholder={props.label}
      {...props}
      kind={masked ? 'secret' : 'code'}
      input={{ inputMode: 'numeric', ...input }}
      onChange={text => onChange(digitsOf(text, longest))}
    />
  );
}
