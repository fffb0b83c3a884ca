import type { Rect } from '../../platform/window';

type Attributes = Record<string, string | number>;

/** Changes what has changed: the browser draws a shape anew even when it is told what it knows. */
export function setShape(shape: Element, attributes: Attributes): void {
  for (const [name, value] of Object.entries(attributes)) {
    if (shape.getAttribute(name) !== `${value}`) shape.setAttribute(name, `${value}`);
  }
}

/** A shape of the page. While it changes, no canvas as large as the screen has to be drawn. */
export function newShape<Name extends keyof SVGElementTagNameMap>(
  name: Name,
  attributes: Attributes = {},
  children: readonly Element[] = [],
): SVGElementTagNameMap[Name] {
  const shape = document.createElementNS('http://www.w3.org/2000/svg', name);
  setShape(shape, attributes);
  shape.append(...children);
  return shape;
}

export const rectPath = ({ left, top, right, bottom }: Rect): string => `M${left} ${top}H${right}V${bottom}H${left}Z`;
