/*
 * Builds controls from XML descriptions through CFdtControlFactory and asks the objects for their
 * size, place, group and windows. Faults in descriptions and data are covered too, as is the
 * placeholder that borrows a dialog registered with the controller. ControlFactory supplies a view
 * and a custom control factory. DialogPlaceholder adds a registered FakeDialog and loads whole
 * views, because the dialog wanders between them and has to outlive them.
 */
#include "tests/ui/framework/controls/EditorTest.h"
#include "ui/framework/controls/ControlDescription.h"
#include "ui/framework/controls/FdtControlFactory.h"

namespace {

using testing::StrEq;
using testing::ThrowsMessage;

// The enclosing root lets tests pass what would be no document by itself, such as an empty string,
// a comment or bare text.
XmlNode Element(const Text& xml) {
  return XmlDocument::Parse(u"<View>" + xml + u"</View>").DocumentElement().FirstChild();
}

class ControlFactory : public EditorTest {
 protected:
  void SetUp() override { view = &ShowView(u""); }
  std::unique_ptr<IFdtControl> Create(const Text& xml) {
    return CFdtControlFactory::CreateControl(Element(xml), *view, Controller(), &custom);
  }

  CCustomControlFactory custom;
};

TEST(ControlDescription, ReadsIdsAndPlacesLeniently) {
  using namespace ControlDescription;
  // A missing or unreadable id is replaced by a running number from 20000 up. '12abc' is read as
  // far as its digits go and uses up no number, so 'abc' gets first + 1.
  const std::uint32_t first = GetControlId(Element(u"<C/>"));
  EXPECT_GE(first, 20000u);
  EXPECT_EQ(GetControlId(Element(u"<C controlId='12abc'/>")), 12u);
  EXPECT_EQ(GetControlId(Element(u"<C controlId='abc'/>")), first + 1);
  EXPECT_EQ(GetActionId(Element(u"<C/>")), 0xFFFFFFFF);

  EXPECT_EQ(GetColumn(Element(u"<C/>")), 0);
  // '5px' gives 5 and the missing y gives 0. An empty column counts as 1, while without a Location
  // it is 0. newRow='false' still reads as true; the test of sizes below gets false from '0'.
  const XmlNode odd =
      Element(u"<C><In><Location x='5px' column='' newRow='false'/><OverwriteSize controlWidth='9'/></In></C>");
  EXPECT_EQ(GetLocation(odd), (Gui::Point{5, 0}));
  EXPECT_EQ(GetColumn(odd), 1);
  EXPECT_TRUE(GetNewRow(odd));
  EXPECT_EQ(GetControlWidth(odd), -1);
}

TEST_F(ControlFactory, GivesEachTypeItsSizeAndPlace) {
  struct Case {
    Text type, content;
    Gui::Size size;
  };
  // A width of 0 counts as none given: the static text is 400 wide with it, and also without it in
  // the test of its growth.
  const Text noWidth = u"<OverwriteSize controlWidth='0'/>";
  // Three label lines set the height of the numeric control, while a count of -1 leaves the combo
  // box at 32.
  const int threeLines = 3 * Gui::TextExtent(u"(").height;
  const Case cases[] = {
      {u"FdtTextControl", noWidth, {176, 32}},
      {u"FdtPackedAsciiControl", u"<OverwriteSize controlHeight='40'/>", {326, 40}},
      {u"FdtNumericControl", noWidth + u"<OverwriteLabelLines labelLines='3'/>", {326, threeLines}},
      {u"FdtComboBoxControl", noWidth + u"<OverwriteLabelLines labelLines='-1'/>", {356, 32}},
      {u"FdtCustomComboBoxControl", u"<OverwriteSize controlWidth='50'/>", {256, 32}},
      {u"FdtButtonControl", {}, {180, 24}},
      {u"FdtCaptionControl", noWidth, {100, 20}},
      {u"FdtStaticTextControl", noWidth, {400, 24}},
      {u"FdtOptionControl", kChoices, {226, 68}},
      {u"FdtOptionControl", {}, {116, 32}},
      {u"FdtBitEnumeratedControl", {}, {116, 32}},
      {u"FdtIPAddressControl", noWidth, {276, 32}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.type);
    const auto made = Create(u"<" + c.type + u" controlId='8' tag='5' groupType='2'>" + c.content +
                             u"<Location x='7' y='9' column='1' newRow='0'/></" + c.type + u">");
    ASSERT_TRUE(made);
    EXPECT_EQ(made->GetTypeName(), c.type);
    EXPECT_EQ(made->GetTag(), u"5");
    EXPECT_EQ(made->GetControlId(), 8u);
    EXPECT_EQ(std::pair(made->GetSize().width, made->GetSize().height), std::pair(c.size.width, c.size.height));
    EXPECT_EQ(made->GetPosition(), (Gui::Point{7, 9}));
    EXPECT_EQ(made->GetColumn(), 1);
    EXPECT_FALSE(made->IsNewRow());
    // The numeric control reports group 0 although its description says 2.
    EXPECT_EQ(made->GetGroup(), c.type == u"FdtNumericControl" ? 0 : 2);
  }
}

TEST_F(ControlFactory, MakesNothingOfWhatItDoesNotKnow) {
  // Unknown input gives a null pointer and no exception. Names are compared by case, and a comment
  // or text that mentions a type is no element.
  for (const Text xml : {u"", u"<!-- FdtTextControl -->", u"FdtTextControl", u"<fdtTextControl/>"}) {
    EXPECT_FALSE(Create(xml)) << xml;
  }
  // The numeric control depends on the custom factory: with one it is made, as in the test of
  // sizes, and without one nothing comes of it.
  EXPECT_FALSE(CFdtControlFactory::CreateControl(Element(u"<FdtNumericControl/>"), *view, Controller(), nullptr));
}

TEST_F(ControlFactory, AFaultyDescriptionRaisesAndLeavesNoWindow) {
  const std::pair<Text, std::string> cases[] = {
      {u"<FdtTextControl stringLength=''/>", "Input is empty"},
      {u"<FdtTextControl groupType='x'/>", "Input format is not valid"},
      {u"<FdtNumericControl helpContextID='-5'/>", "Input format is not valid"},
      {u"<FdtButtonControl enabled='yes'/>", "Input format is not valid"},
      {u"<FdtOptionControl groupType='9999999999'><Choice/></FdtOptionControl>", "Value is out of range"},
      {u"<FdtCustomDialogControl/>", "Input is empty"},
  };
  // The child windows are noted first, since a control that raises halfway has to take back the
  // windows it has made.
  const auto before = view->GetHwnd().Children();
  for (const auto& c : cases) {
    EXPECT_THAT([&] { Create(c.first); }, ThrowsMessage<std::exception>(StrEq(c.second))) << c.first;
    EXPECT_EQ(view->GetHwnd().Children(), before) << c.first;
  }
}

TEST_F(ControlFactory, FaultyDataRaiseAndKeepWhatCameBefore) {
  const std::pair<Text, Text> cases[] = {
      {u"<FdtTextControl tag='5'/>", u"<D value='-/-' enabled='yes'/>"},
      {u"<FdtEnumTextControl tag='5'/>", u"<D value='-/-'/>"},
  };
  for (const auto& [description, data] : cases) {
    const auto made = Create(description);
    EXPECT_THROW(made->UpdateData(Element(data)), std::exception);
    // The value is on show although the call raised, so a caller must not expect the old text back
    // after an exception.
    EXPECT_EQ(Find(u"edit", u"5").text, u"-/-");
  }
}

TEST_F(ControlFactory, AStaticTextGrowsAndShrinksWithItsText) {
  Text text;
  while (Gui::TextExtent(text).width < 1000) text += u"word ";
  const auto made = Create(u"<FdtStaticTextControl tag='5' staticText='" + text + u"'/>");
  made->UpdateData(Element(u"<D visible='0'/>"));
  // A text of 1000 or a little more needs three lines at a width of 400. The size holds even
  // though the data hide the control.
  EXPECT_EQ(made->GetSize().height, 3 * Gui::TextExtent(text).height);
  EXPECT_EQ(Find(u"label", u"5").text, text);

  Text word;
  while (Gui::TextExtent(word).width < 210) word += u"o";
  // Two words of at least 210 do not fit side by side into 400. Dividing the whole width by 400
  // would give two lines and cut the third word.
  made->SetLabel(word + u" " + word + u" " + word);
  EXPECT_FALSE(Find(u"label", u"5").cut) << "each word takes a line";
  // An empty label brings the height back to its minimum of 24.
  made->UpdateData(Element(u"<D label=''/>"));
  EXPECT_EQ(made->GetSize(), (Gui::Size{400, 24}));
}

TEST_F(ControlFactory, TheLineOfACaptionRunsFromItsTextToTheEndOfTheColumn) {
  const auto made = Create(u"<FdtCaptionControl label='Segment'/>");
  // The line is the window created last, hence the last child. It stays hidden until the control
  // has a width and a place.
  const Gui::Window line = view->GetHwnd().Children().back();
  EXPECT_FALSE(line.IsShown());

  made->SetLabelWidth(300);
  made->SetPosition({10, 50});
  EXPECT_TRUE(line.IsShown());
  // The line begins 2 after the text and its blank, with the control at 10. The column ends at 10
  // + 300 = 310, and the line stops 2 short of that, at 308.
  EXPECT_EQ(line.GetRect().TopLeft(), (Gui::Point{12 + Gui::TextExtent(u"Segment ", Gui::kBoldFont).width, 59}));
  EXPECT_EQ(line.GetRect().Right(), 308);

  // A column of 20 leaves no room beside the text, so the line goes. The size keeps the larger
  // width of 300 given before.
  made->SetLabelWidth(20);
  EXPECT_FALSE(line.IsShown());
  EXPECT_EQ(made->GetSize(), (Gui::Size{300, 20}));
}

// A dialog of 200 by 80 whose window starts out under the given parent. It reports the level
// modified, so that a placeholder passing this on can be told from one without a dialog, which
// reports normal.
class FakeDialog final : public ICustomDialog {
 public:
  explicit FakeDialog(const Gui::Window& parent) : window_(Gui::Panel::Create(parent, {0, 0, 200, 80})) {}

  Gui::Window GetHwnd() const override { return window_; }
  bool IsActive() const override { return isActive_; }
  void Activate() override { isActive_ = true; }
  void Deactivate() override { isActive_ = false; }
  StatusLevel GetStatusLevel() const override { return kLevelModified; }
  // Just the parent changes here and in SetOwnerWindow; place and visibility are left to whoever
  // moves the dialog.
  void AttachToView(IApplicationView& view) override { window_.SetParent(view.GetHwnd()); }
  void SetOwnerWindow(const Gui::Window& owner) override { window_.SetParent(owner); }
  void UpdateTexts() override {}

 private:
  const Gui::Owned<Gui::Panel> window_;
  bool isActive_ = false;
};

class DialogPlaceholder : public ControlFactory {
 protected:
  void SetUp() override {
    ControlFactory::SetUp();
    // The controller takes over the dialog, so the fixture keeps a plain pointer, which is valid
    // while the dialog stays registered. The number 70 has to match the tag in placeholder.
    Controller().RegisterCustomDialog(70, std::make_unique<FakeDialog>(Controller().GetFrameWindow()));
    dialog = Controller().FindCustomDialog(70);
  }
  void LoadView(const Text& id, const Text& controls) {
    Load(u"<ApplicationArea><GenericView layoutManager='SingleColumnLayout' viewId='" + id + u"'>" + controls +
         u"</GenericView></ApplicationArea>");
  }
  // Hidden under the frame window again, the dialog is out of reach when a view is destroyed,
  // which on Windows destroys the child windows too.
  bool IsHandedBack() const {
    return dialog->GetHwnd().Parent() == Controller().GetFrameWindow() && !dialog->GetHwnd().IsShown();
  }

  const Text placeholder = u"<FdtCustomDialogControl tag='70'/>";
  ICustomDialog* dialog = nullptr;
};

TEST_F(DialogPlaceholder, HasTheSizeAndLevelOfItsDialogOrNone) {
  const auto made = Create(placeholder), orphan = Create(u"<FdtCustomDialogControl tag='71'/>");
  // The description has no controlId; the tag 70 serves as the id.
  EXPECT_EQ(made->GetControlId(), 70u);
  EXPECT_EQ(made->GetSize(), (Gui::Size{200, 80}));
  EXPECT_EQ(made->GetStatusLevel(), kLevelModified);
  EXPECT_EQ(orphan->GetSize(), Gui::Size());
  EXPECT_EQ(orphan->GetStatusLevel(), kLevelNormal);
}

TEST_F(DialogPlaceholder, TheDialogFollowsTheActiveViewAndOutlivesThemAll) {
  LoadView(u"2", placeholder);
  // The text field ahead of the placeholder pushes the dialog down, so its place tells which view
  // has laid it out.
  LoadView(u"3", u"<FdtTextControl/>" + placeholder);
  Controller().ActivateView(2);
  Gui::Application::ProcessEvents();
  const Gui::Rect place = dialog->GetHwnd().GetRect();
  Controller().ActivateView(3);
  Gui::Application::ProcessEvents();
  EXPECT_GT(dialog->GetHwnd().GetRect().y, place.y);
  Controller().ActivateView(2);

  // View 3 is inactive by now, so neither its new size nor its end may move the dialog or take it
  // from view 2.
  Controller().FindView(3)->GetHwnd().Resize({500, 400});
  Gui::Application::ProcessEvents();
  Controller().CloseView(3);
  Gui::Application::ProcessEvents();
  EXPECT_EQ(dialog->GetHwnd().GetRect(), place);
  EXPECT_TRUE(dialog->GetHwnd().IsVisible() && dialog->IsActive());

  Controller().CloseView(2);
  EXPECT_TRUE(IsHandedBack());
  EXPECT_FALSE(dialog->IsActive());

  // After the last view with a placeholder has closed, a new view can still borrow the same
  // dialog.
  LoadView(u"2", placeholder);
  Controller().ActivateView(2);
  EXPECT_TRUE(dialog->GetHwnd().IsVisible() && dialog->IsActive());
}

TEST_F(DialogPlaceholder, AViewThatFailsToBuildDoesNotTakeTheDialogAlong) {
  // The placeholder comes first and is already made when the faulty field raises, so the dialog
  // has to be given back while the half-built view is torn down.
  EXPECT_ANY_THROW(LoadView(u"2", placeholder + u"<FdtTextControl groupType='x'/>"));
  Gui::Application::ProcessEvents();
  EXPECT_TRUE(IsHandedBack());
}

}  // namespace
