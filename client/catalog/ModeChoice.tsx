import { ChoiceButtons } from '../ui/ChoiceButtons';

type Props = {
  label: string;
  modes: { value: string; label: string; hint: string }[];
  value: string;
  onChange: (value: string) => void;
  disabled?: boolean;
};

/** What happens to what is there already, with the chosen way spelled out. */
export function ModeChoice({ modes, ...choice }: Props) {
  return (
    <div className="grid gap-1">
      <ChoiceButtons {...choice} choices={modes} />
      <p className="tv-hint">{modes.find(({ value }) => value === choice.value)?.hint}</p>
    </div>
  );
}
