import { type Choice, ChoiceButtons } from '../../ui/ChoiceButtons';

type Props<Value extends string> = {
  label: string;
  value: Value;
  onChange: (value: NoInfer<Value>) => void;
  choices: Choice<NoInfer<Value>>[];
};

export function LabelledChoice<Value extends string>(props: Props<Value>) {
  return (
    <div className="grid justify-items-start gap-1">
      <span aria-hidden className="font-semibold text-ink-2">
        {props.label}
      </span>
      <ChoiceButtons look="bar" {...props} />
    </div>
  );
}
