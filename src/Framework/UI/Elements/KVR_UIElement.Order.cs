namespace quillmoor.uimanager.runtime;

public partial class KVR_UIElement
{
    public bool isDefaultOrderTemplate => Is("Default");
    public bool isCustomOrderTemplate => Is("Custom");

    bool Is(string template) =>
        string.Equals(_selectedOrderTemplateName, template, StringComparison.OrdinalIgnoreCase);

    /// <summary>Higher ones are drawn over lower ones.</summary>
    public int GetOrder()
    {
        if (isDefaultOrderTemplate)
            return 0;
        if (isCustomOrderTemplate || KVR_UIManagerConfig.Instance is not { } config)
            return order;
        var template =
            config.GetOrderTemplate(_selectedOrderTemplateName)
            ?? config.AddOrderTemplate(_selectedOrderTemplateName, order);
        return template?.order ?? order;
    }

    public KVR_UIElement SetOrder(string newOrderTemplateName)
    {
        _selectedOrderTemplateName = newOrderTemplateName;
        return this;
    }

    /// <summary>Under a named template only numbers that some template has are taken.</summary>
    public KVR_UIElement SetOrder(int newOrder)
    {
        if (isCustomOrderTemplate)
            order = newOrder;
        else if (
            !isDefaultOrderTemplate
            && KVR_UIManagerConfig.Instance?.GetOrderTemplate(newOrder) is { } template
        )
            _selectedOrderTemplateName = template.templateName;
        return this;
    }

    public bool TryAddCanvasComponent()
    {
        if (addCanvasComponent)
            AddCanvasComponent();
        return addCanvasComponent;
    }

    public Canvas AddCanvasComponent() => AddCanvasComponent(GetOrder());

    /// <summary>Lets it draw in an order of its own: the next one free from this number on.</summary>
    public Canvas AddCanvasComponent(int sortingOder)
    {
        canvas = Object.GetOrAdd<Canvas>();
        if (Here.Screens is { } manager)
        {
            manager.RegisterCanvas(canvas);
            sortingOder = manager.GetNextSortingOrder(sortingOder);
        }
        canvas.Sorting = sortingOder;
        return canvas;
    }
}
