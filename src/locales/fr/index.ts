import "./firstTexts";
import "./otherTexts";
